import { sha256 } from '@noble/hashes/sha2.js';
import { create, fromJson, toJson } from '#schema/runtime.ts';
import {
  RecordingAudioCursorSchema,
  type RecordingAudioInput,
  RecordingAudioInputSchema,
} from '#schema/vorlane/recording/v1/audio_pb.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import type { NewPcmFrame, PersistedPcmFrame } from './continuityDatabase.ts';
import { readPcmFrames } from './pcmStore.ts';

const bytesPerSample = 2;

/** Caches the messages of frames in memory, because creating them from JSON costs more than sending them. */
const inputs = new WeakMap<NewPcmFrame['input'], RecordingAudioInput>();

/** Returns the message by which the service identifies a stored frame. */
export function inputOf({ input }: NewPcmFrame): RecordingAudioInput {
  const known = inputs.get(input) ?? fromJson(RecordingAudioInputSchema, input, { lenient: true });
  inputs.set(input, known);
  return known;
}

/** Stores the next captured frame. Don't send the frame before `durable` has resolved. */
export function captureFrame(
  managed: ManagedRecording,
  pcm: Uint8Array,
  transportSequence: bigint,
  recordingStartMs: number,
): { input: RecordingAudioInput; durable: Promise<void> } {
  managed.assertActive();
  managed.queue.assertCapacity(pcm.byteLength);
  const { id, kept, segment, generation } = managed;
  const { segmentId, mediaStartMs, sampleRate, channels } = segment;
  const audio = pcm.slice();
  if (transportSequence > kept.transportSequence) kept.transportSequence = transportSequence;

  const sampleCount = managed.sampleCount + audio.byteLength / (bytesPerSample * channels);
  const sequence = managed.cursor.sequence + 1n;
  const mediaEndMs = mediaStartMs + BigInt(Math.floor((sampleCount * 1000) / sampleRate));
  const cursor = create(RecordingAudioCursorSchema, { segmentId, sequence, mediaEndMs });
  Object.assign(managed, { cursor, sampleCount });

  const input = create(RecordingAudioInputSchema, {
    generation,
    cursor,
    payloadSha256: sha256(audio),
  });
  const frame = {
    key: `${id}:${segmentId}:${sequence}`,
    recordingId: id,
    sequence: String(transportSequence),
    audio,
    input: toJson(RecordingAudioInputSchema, input) as PersistedPcmFrame['input'],
    recordingStartMs,
    sampleCount,
  };
  inputs.set(frame.input, input);
  return { input, durable: managed.queue.append({ cursor, frame }, audio.byteLength) };
}

/** Ends the capture after all frames are stored. `isComplete` is false if some sound was lost. */
export async function finishCapture(managed: ManagedRecording, isComplete: boolean): Promise<void> {
  if (!isComplete) managed.keep({ audioIncomplete: true });
  await managed.queue.flush();
  managed.keep({ captureSealed: true });
}

export async function hasPersistedAudio({ queue, id }: ManagedRecording): Promise<boolean> {
  await queue.flush();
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
