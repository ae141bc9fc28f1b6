import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Calls for managed recordings. */
export const managedRecordingApi = lazyApi(() => import('./calls.ts'));
