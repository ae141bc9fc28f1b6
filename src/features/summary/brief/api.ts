import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Pictures of summaries that others have shared. */
export const sharedBriefApi = lazyApi(() => import('./calls.ts'));
