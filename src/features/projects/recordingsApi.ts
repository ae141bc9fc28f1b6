import { lazyApi } from '#transport/calls/lazyApi.ts';

/**
 * Requests that add recordings to projects and remove them. They have their own module because they change the project
 * store, which itself uses `projectApi`.
 */
export const projectRecordingsApi = lazyApi(() => import('./recordingCalls.ts'));
