import { sha256 } from '@noble/hashes/sha2.js';
import { create } from '#schema/runtime.ts';
import { RecordingAudioInputSchema } from '#schema/vorlane/recording/v1/audio_pb.ts';
import type { RealtimeAudioFrame } from '../audioFrame.ts';
import { inputOf, needsAudio } from './captureFrame.ts';
import { framesInMemory, type ManagedRecording, orWithoutStore } from '../managedRecording.ts';
import type { NewPcmFrame } from './continuityDatabase.ts';
import { readPcmFrames } from './pcmStore.ts';

const pageSize = 64;

/**
 * Whether stored frames may still be sent. A live-only recording sends no frames while it has to skip audio, and only
 * its last frames after a stop.
 */
const mayRead = (managed: ManagedRecording, draining: boolean): boolean =>
  !managed.liveOnly ||
  (!managed.liveEdgeRequired && (!managed.stopping || (draining && managed.transportReady)));

/**
 * Returns the stored frames after this number. Recent frames come from memory, because reading the database is slow.
 */
async function storedAfter(managed: ManagedRecording, after: bigint): Promise<NewPcmFrame[]> {
  const { id, liveOnly, segment, newestFrames } = managed;
  const [first] = newestFrames;
  const fromMemory = () => managed.newestFrames.filter(({ sequence }) => BigInt(sequence) > after);
  if (first && after >= BigInt(first.sequence) - 1n) return fromMemory();
  // A live-only recording skips older frames, and the disk may not have them.
  if (liveOnly && newestFrames.length >= framesInMemory) return fromMemory();
  const segmentId = liveOnly ? segment.segmentId : undefined;
  const range = { afterSequence: after, limit: pageSize, segmentId };
  return orWithoutStore(managed, () => readPcmFrames(id, range), fromMemory);
}

/**
 * Returns the next stored frames that the service still needs. `draining` is set while the last frames are sent after a
 * stop.
 */
export async function recoverAudioPage(
  managed: ManagedRecording,
  afterSequence = 0n,
  draining = false,
): Promise<RealtimeAudioFrame[]> {
  for (let after = afterSequence; ;) {
    managed.assertActive();
    if (!mayRead(managed, draining)) return [];
    const stored = await storedAfter(managed, after);
    managed.assertActive();
    if (!mayRead(managed, draining)) return [];
    const needed = stored.filter((frame) => needsAudio(managed, inputOf(frame)));
    if (needed.length > 0 || stored.length < pageSize)
      return needed.map((frame) => toAudioFrame(managed, frame));
    after = BigInt(stored.at(-1)!.sequence);
  }
}

function toAudioFrame({ generation }: ManagedRecording, frame: NewPcmFrame): RealtimeAudioFrame {
  const { audio, sequence, recordingStartMs } = frame;
  const input = inputOf(frame);
  const payloadSha256 = input.payloadSha256.length > 0 ? input.payloadSha256 : sha256(audio);
  return {
    sequence: BigInt(sequence),
    audio,
    recordingStartMs,
    recordingInput: create(RecordingAudioInputSchema, { ...input, generation, payloadSha256 }),
    persistenceReady: true,
  };
}

/** Sets the position of the recording to its last stored frame, because the position in the record may be older. */
export async function restoreAudioCursor(managed: ManagedRecording): Promise<void> {
  const { id, liveOnly, queue, kept } = managed;
  if (!liveOnly) await queue.flush();
  const segmentId = liveOnly ? managed.segment.segmentId : undefined;
  const range = { limit: 1, backwards: true, segmentId };
  const [last] = await orWithoutStore(
    managed,
    () => readPcmFrames(id, range),
    () => [],
  );
  managed.assertActive();
  if (!last) return;
  const sequence = BigInt(last.sequence);
  if (sequence > kept.transportSequence) kept.transportSequence = sequence;
  const { segment } = managed;
  const { cursor } = inputOf(last);
  if (cursor?.segmentId === segment.segmentId && cursor.sequence > managed.cursor.sequence) {
    const lasts = Number(cursor.mediaEndMs - segment.mediaStartMs);
    const sampleCount = last.sampleCount ?? Math.round((lasts * segment.sampleRate) / 1000);
    managed.place = { segment, cursor, sampleCount, stored: { cursor, sampleCount } };
  }
  managed.save();
}
