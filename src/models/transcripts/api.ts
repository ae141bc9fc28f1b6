import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Calls that load and edit the transcript of a moment. */
export const transcriptsApi = lazyApi(() => import('./calls.ts'));
