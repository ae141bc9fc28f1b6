import type { RecordingAudioInput } from '#schema/vorlane/recording/v1/audio_pb.ts';

/** A piece of captured sound that is sent to the service in one message. */
export interface RealtimeAudioFrame {
  /** Counts the frames of a session from 1. In a managed recording, the count continues over all connections. */
  sequence: bigint;
  /** Mono samples of 16 bits, little-endian. */
  audio: Uint8Array<ArrayBuffer>;
  /** Where the frame starts in the recording. */
  recordingStartMs: number;
  /** The position, generation and hash by which the service identifies the frame. Set only for managed recordings. */
  recordingInput?: RecordingAudioInput;
  /**
   * Set for the frames of managed recordings. They are stored on this device before they are sent, unless the database
   * fails during a live-only recording.
   */
  persistenceReady?: boolean;
}
