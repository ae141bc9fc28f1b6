import { sha256 } from '@noble/hashes/sha2.js';
import { create } from '#schema/runtime.ts';
import { RecordingAudioInputSchema } from '#schema/vorlane/recording/v1/audio_pb.ts';
import type { RealtimeAudioFrame } from '../audioFrame.ts';
import { needsAudio } from './captureFrame.ts';
import { inputOf } from './frameInput.ts';
import { pageSize } from './liveSound.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import type { NewPcmFrame } from './continuityDatabase.ts';

/**
 * Whether stored frames may still be sent. A live-only recording sends no frames while it has to skip audio, and only
 * its last frames after a stop.
 */
const mayRead = (managed: ManagedRecording, draining: boolean): boolean =>
  !managed.liveOnly ||
  (!managed.liveEdgeRequired && (!managed.stopping || (draining && managed.transportReady)));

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
    const stored = await managed.sound.framesAfter(after);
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
