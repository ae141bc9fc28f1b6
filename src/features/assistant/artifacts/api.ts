import { lazyApi } from '#transport/calls/lazyApi.ts';

/** The files that the assistant made, and their versions. */
export const chatArtifactsApi = lazyApi(() => import('./calls.ts'));
