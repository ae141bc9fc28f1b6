/** Lets the component around a `ConferencePublisherPanel` start and end the broadcast. */
export interface ConferencePublisherHandle {
  /** Resolves once the audience is connected. Without `microphone`, the sound of the running recording is sent. */
  start: (broadcastId: number, microphone?: MediaStream) => Promise<void>;
  stop: () => void;
  /**
   * Stops sending to the audience. The program stream keeps its sound until `recording` is aborted, because the
   * recorder still needs it.
   */
  leaveAudience: (recording: AbortSignal) => void;
  /** Returns the program stream for the recorder, or undefined if there is no broadcast. */
  recordingStream: () => MediaStream | undefined;
}
