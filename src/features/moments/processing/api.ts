import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Requests that create the transcript and the summary of a moment. */
export const momentProcessingApi = lazyApi(() => import('./calls.ts'));
