import { lazyApi } from '#transport/calls/lazyApi.ts';

/** The work that turns a moment into a transcript and a summary. */
export const momentProcessingApi = lazyApi(() => import('./calls.ts'));
