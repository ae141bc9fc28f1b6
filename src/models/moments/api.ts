import { lazyApi } from '#transport/calls/lazyApi.ts';

/** What the user recorded, wrote down or imported. */
export const momentsApi = lazyApi(() => import('./calls.ts'));
