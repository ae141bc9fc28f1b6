/** Begins and ends a broadcast from outside its panel. */
export interface ConferencePublisherHandle {
  /** Resolves once the audience can be reached. Without a microphone, it hears what the recorder records right now. */
  start: (broadcastId: number, microphone?: MediaStream) => Promise<void>;
  stop: () => void;
  /** Sends nothing more, while the recording goes on. */
  leaveAudience: (recording: AbortSignal) => void;
  /** The picture and the sound that are recorded, while there is a broadcast. */
  recordingStream: () => MediaStream | undefined;
}
