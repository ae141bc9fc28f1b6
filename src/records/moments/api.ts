import { lazyApi } from '#transport/calls/lazyApi.ts';

/** What the user recorded, wrote down or imported. */
export const momentsApi = lazyApi(() => import('./calls.ts'));

/** One moment with all that belongs to it. It is asked for through `momentsApi`. */
export const momentReadingApi = lazyApi(() => import('./readingCalls.ts'));
