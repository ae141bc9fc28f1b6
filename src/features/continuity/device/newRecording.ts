import { randomBytes, randomUuid } from '#base/random.ts';
import { toBase64Url } from '#hosts/base64.ts';
import { isMiniProgram } from '#hosts/miniProgram.ts';
import { create } from '#schema/runtime.ts';
import {
  type RecordingAudioCursor,
  RecordingAudioCursorSchema,
  type RecordingAudioSegment,
  RecordingAudioSegmentSchema,
} from '#schema/vorlane/recording/v1/audio_pb.ts';
import type { KeptRecording } from './keptRecording.ts';

/** Returns the position before the first frame of a segment. */
export const startOf = ({ segmentId, mediaStartMs }: RecordingAudioSegment): RecordingAudioCursor =>
  create(RecordingAudioCursorSchema, { segmentId, mediaEndMs: mediaStartMs });

/** The values of a new recording. They also replace fields that an older version didn't store. */
export const defaults = {
  generation: 0n,
  sampleCount: 0,
  liveTranscriptionOnly: false,
  captureRolloverSupported: false,
  resumeFailures: 0,
  stopRequested: false,
  captureSealed: false,
  audioIncomplete: false,
  recoveryBlocked: false,
  stopRecoveryAttaches: 0,
  recoveryOnly: false,
  backendMissing: false,
  pcmRecoveryDelivered: false,
  incompleteMediaRecovery: false,
} satisfies Partial<KeptRecording>;

/** Returns the record of a new recording, before its first frame. */
export function newRecording(sampleRate: number): KeptRecording {
  const segment = create(RecordingAudioSegmentSchema, {
    segmentId: randomUuid(),
    sampleRate,
    channels: 1,
    encoding: 'pcm_s16le',
  });
  return {
    ...defaults,
    id: randomUuid(),
    token: toBase64Url(randomBytes(32)),
    startedAt: Date.now(),
    endAfterPageLoss: isMiniProgram(),
    segment,
    cursor: startOf(segment),
    transportSequence: 0n,
  };
}
