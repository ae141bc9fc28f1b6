import type { RecordingAudioInput } from '#schema/vorlane/recording/v1/audio_pb.ts';

/** A stretch of captured sound on its way to the service. */
export interface RealtimeAudioFrame {
  /** Counts the frames of a session from 1; those of a managed recording over all of its connections. */
  sequence: bigint;
  /** Mono samples of 16 bits, little-endian. */
  audio: Uint8Array<ArrayBuffer>;
  /** Where the frame starts in the recording. */
  recordingStartMs: number;
  /** Of managed recordings: what identifies the frame. */
  recordingInput?: RecordingAudioInput;
  /** Of managed recordings: stored on this device, so that it may be sent. */
  persistenceReady?: boolean;
}
