import { writeRecorder } from '#features/recorderState/recorderStore.ts';
import { channel } from '../channel/channel.ts';

/** Counts what live transcription will not hear, and tells the user once. The recording itself keeps it. */
export function countDroppedFrames(count: number): void {
  if (count <= 0) return;
  if (channel.counters.droppedFrames === 0) writeRecorder({ transcribeAudioDropped: true });
  channel.counters.droppedFrames += count;
}
