/** How long the client waits until the service has paused or resumed a recording. */
export const recordingControlWaitMs = 45_000;

/** How long the client waits for the response to a control, or for any progress of a recording. */
export const recordingAnswerWaitMs = 20_000;

/** How much missing audio a live-only recording still sends. If more is missing, the recording skips this audio. */
export const liveBacklogLimitMs = 8000;

/** How often the client reads the state of a recording while it waits for a change. */
export const snapshotPollMs = 1000;
