import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Calls for moments: the recordings, notes and imported files of the user. */
export const momentsApi = lazyApi(() => import('./calls.ts'));
