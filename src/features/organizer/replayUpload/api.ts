import { lazyApi } from '#transport/calls/lazyApi.ts';

/** How the video of a broadcast gets to those who missed it. */
export const replayUploadApi = lazyApi(() => import('./calls.ts'));
