/** What an event of the service asks of the channel that brought it. */
export interface ChannelControls {
  noteRealtimeProgress(): void;
  /** For good, as far as this recording goes. Without a message the user reads that live transcription failed. */
  endRealtimeTranscription(message?: string, show?: boolean): void;
  /** Whether another session may take the place of this one; when not, the transport has been given up. */
  takeAutomaticRestart(reason: string): boolean;
  /** Goes on in a new session, from the audio frame that the service expects. */
  restartRealtimeSession(expectedAudioSequence?: bigint): void;
  /** The loss of a socket runs the plan of reconnects. */
  closeRealtimeSocket(): void;
  wakeAudioPacer(): void;
  teardownRealtimeAudioGraph(): void;
  reportRealtimeChannel(event: string, extra?: Record<string, unknown>): void;
}
