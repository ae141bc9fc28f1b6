import { lazyApi } from '#transport/calls/lazyApi.ts';

/** One moment with all that belongs to it. It is asked for through `momentsApi`. */
export const momentReadingApi = lazyApi(() => import('./readingCalls.ts'));
