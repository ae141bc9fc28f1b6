import { sha256 } from '@noble/hashes/sha2.js';
import { create } from '#schema/runtime.ts';
import { RecordingAudioInputSchema } from '#schema/vorlane/recording/v1/audio_pb.ts';
import type { RealtimeAudioFrame } from '../audioFrame.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { needsAudio } from './captureFrame.ts';
import type { NewPcmFrame } from './continuityDatabase.ts';
import { inputOf } from './frameInput.ts';
import { pageSize } from './soundFrames.ts';

/** Whether stored frames may be sent now. */
function maySendStored(managed: ManagedRecording, isDraining: boolean): boolean {
  if (!managed.liveOnly) return true;
  // The recording skips its stored frames, and continues with the current sound.
  if (managed.liveEdgeRequired) return false;
  return !managed.stopping || (isDraining && managed.transportReady);
}

/**
 * Returns the next stored frames that the service still needs. `isDraining` is set while the last frames are sent after
 * a stop.
 */
export async function recoverAudioPage(
  managed: ManagedRecording,
  afterSequence = 0n,
  isDraining = false,
): Promise<RealtimeAudioFrame[]> {
  for (let after = afterSequence; ;) {
    managed.assertActive();
    if (!maySendStored(managed, isDraining)) return [];
    const stored = await managed.sound.frames.after(after);
    managed.assertActive();
    if (!maySendStored(managed, isDraining)) return [];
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
