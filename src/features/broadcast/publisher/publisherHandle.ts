/** Lets the component around a `ConferencePublisherPanel` start and end the broadcast. */
export interface ConferencePublisherHandle {
  /** Resolves once the audience is connected. Without `microphone`, the sound of the running recording is sent. */
  start: (broadcastId: number, microphone?: MediaStream) => Promise<void>;
  stop: () => void;
  /** Returns the program stream for the recorder, or undefined if there is no broadcast. */
  recordingStream: () => MediaStream | undefined;
}
