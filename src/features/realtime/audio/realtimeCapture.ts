import { channel, channelGuard } from '../channel/channel.ts';
import { finishCapture } from '#features/continuity/device/captureFrame.ts';

/** Lets captured sound in. */
export function startRealtimeCapture(): void {
  const { audio } = channel;
  if (!audio.path || (audio.isCapturing && !audio.finish)) return;
  audio.finish = undefined;
  audio.path.reset();
  audio.isCapturing = true;
  if (audio.path.node) audio.source?.connect(audio.path.node);
}

/** Ends the capture. Whoever asks meanwhile shares the answer: whether everything that was captured has been delivered. */
export async function finishRealtimeCapture(): Promise<boolean> {
  const isCurrent = channelGuard();
  const { audio, managed } = channel;
  const finish = (audio.finish ??= flushCapture(audio));
  const isComplete = await finish;
  // The capture may have begun again meanwhile.
  if (audio.finish === finish) audio.isCapturing = false;
  if (!isCurrent()) return isComplete;
  if (!isComplete && channel.audio === audio) channel.counters.isAudioIncomplete = true;
  if (managed) await finishCapture(managed, isComplete);
  return isComplete;
}

async function flushCapture({ source, path }: typeof channel.audio): Promise<boolean> {
  source?.disconnect();
  return path ? path.flush().catch(() => false) : true;
}
