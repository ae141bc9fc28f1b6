import { lazyApi } from '#transport/calls/lazyApi.ts';

/**
 * Requests that add recordings to projects and remove them. A separate module avoids a circular import with the project
 * store.
 */
export const projectRecordingsApi = lazyApi(() => import('./recordingCalls.ts'));
