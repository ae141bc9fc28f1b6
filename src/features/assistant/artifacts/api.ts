import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Requests for the files that the assistant has written, and for their versions. */
export const chatArtifactsApi = lazyApi(() => import('./calls.ts'));
