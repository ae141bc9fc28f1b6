import { sha256 } from '@noble/hashes/sha2.js';
import { create, toJson } from '#schema/runtime.ts';
import {
  RecordingAudioCursorSchema,
  type RecordingAudioInput,
  RecordingAudioInputSchema,
} from '#schema/vorlane/recording/v1/audio_pb.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import type { PersistedPcmFrame } from './continuityDatabase.ts';
import { rememberInput } from './frameInput.ts';
import { readPcmFrames } from './pcmStore.ts';

const bytesPerSample = 2;

/**
 * Stores the next captured frame. Don't send the frame before `durable` has resolved. `transportSequence` counts the
 * frames and controls of the recording over all connections.
 */
export function captureFrame(
  managed: ManagedRecording,
  pcm: Uint8Array,
  transportSequence: bigint,
  recordingStartMs: number,
): { input: RecordingAudioInput; durable: Promise<void> } {
  managed.assertActive();
  const { id, kept, segment, sound, generation } = managed;
  sound.assertCapacity(pcm.byteLength);
  const last = sound.captured;
  const { segmentId, mediaStartMs, sampleRate, channels } = segment;
  const audio = pcm.slice();
  if (transportSequence > kept.transportSequence) kept.transportSequence = transportSequence;

  const sampleCount = last.sampleCount + audio.byteLength / (bytesPerSample * channels);
  const sequenceInSegment = last.cursor.sequence + 1n;
  const mediaEndMs = mediaStartMs + BigInt(Math.floor((sampleCount * 1000) / sampleRate));
  const cursor = create(RecordingAudioCursorSchema, {
    segmentId,
    sequence: sequenceInSegment,
    mediaEndMs,
  });

  const input = create(RecordingAudioInputSchema, {
    generation,
    cursor,
    payloadSha256: sha256(audio),
  });
  const frame = {
    key: `${id}:${segmentId}:${sequenceInSegment}`,
    recordingId: id,
    sequence: String(transportSequence),
    audio,
    input: toJson(RecordingAudioInputSchema, input) as PersistedPcmFrame['input'],
    recordingStartMs,
    sampleCount,
  };
  rememberInput(frame, input);
  return { input, durable: sound.append({ frame, position: { segment, cursor, sampleCount } }) };
}

/** Ends the capture after all frames are stored. `isComplete` is false if some sound was lost. */
export async function finishCapture(managed: ManagedRecording, isComplete: boolean): Promise<void> {
  if (!isComplete) managed.keep({ audioIncomplete: true });
  await managed.sound.flush();
  managed.keep({ captureSealed: true });
}

/** Whether this device still stores live audio of the recording. */
export async function hasPersistedAudio({ sound, id }: ManagedRecording): Promise<boolean> {
  await sound.flush();
  const frames = await readPcmFrames(id, { limit: 1 });
  return frames.length > 0;
}

/** Whether the service still needs this frame. */
export function needsAudio({ segment, snapshot }: ManagedRecording, input: RecordingAudioInput) {
  const { cursor } = input;
  const durable = snapshot?.watermarks?.durableAudio;
  if (cursor?.segmentId !== segment.segmentId) return false;
  return durable?.segmentId !== segment.segmentId || durable.sequence < cursor.sequence;
}

/**
 * Returns how many milliseconds of captured audio the service lacks, or Infinity if it has nothing of the current
 * segment.
 */
export function missingMs({ cursor, snapshot }: ManagedRecording): number {
  const durable = snapshot?.watermarks?.durableAudio;
  if (durable?.segmentId !== cursor.segmentId) return Infinity;
  return Number(cursor.mediaEndMs - durable.mediaEndMs);
}
