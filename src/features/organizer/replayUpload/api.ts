import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Uploads the video of a broadcast, which becomes its replay. */
export const replayUploadApi = lazyApi(() => import('./calls.ts'));
