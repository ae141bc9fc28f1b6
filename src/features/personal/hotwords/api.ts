import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Requests for the user's hotwords. */
export const hotwordsApi = lazyApi(() => import('./calls.ts'));
