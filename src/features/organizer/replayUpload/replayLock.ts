/** Held by the window that records a video, as long as it is not finished: nobody else may finish it. */
export const replayLock = (replayUploadId: string) => `vorlane-conference-replay:${replayUploadId}`;
