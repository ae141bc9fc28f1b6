/** For how long the service may take to let a recording go on, or to pause it. */
export const recordingControlWaitMs = 45_000;

/** For how long one control may take, and how long a wait may last without any progress. */
export const recordingAnswerWaitMs = 20_000;

/**
 * So much missing audio is still sent to a service that only transcribes live: a busy device or a short break in the
 * connection leaves no gap in the transcript. More is left to the upload.
 */
export const liveBacklogLimitMs = 8000;

/** How often the service is asked for the state of a recording that somebody waits for. */
export const snapshotPollMs = 1000;
