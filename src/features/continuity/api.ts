import { lazyApi } from '#transport/calls/lazyApi.ts';

/** The recordings whose state the service keeps. */
export const managedRecordingApi = lazyApi(() => import('./calls.ts'));
