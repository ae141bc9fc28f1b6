import { writeRecorder } from '#features/recorderState/recorderStore.ts';
import { channel } from '../channel/channel.ts';

/**
 * Counts frames that are missing in live transcription, and informs the user about the first one. The recording itself
 * still contains their sound.
 */
export function countDroppedFrames(count: number): void {
  if (count <= 0) return;
  if (channel.counters.droppedFrames === 0) writeRecorder({ transcribeAudioDropped: true });
  channel.counters.droppedFrames += count;
}
