import { lazyApi } from '#transport/calls/lazyApi.ts';

/** What is added to projects, and taken out of them. It changes their store, which itself calls the other ones. */
export const projectRecordingsApi = lazyApi(() => import('./recordingCalls.ts'));
