import { finishCapture } from '#features/continuity/device/captureFrame.ts';
import { channel, channelGuard } from '../channel/channel.ts';

/** Starts to accept captured sound. */
export function startRealtimeCapture(): void {
  const { audio } = channel;
  if (!audio.path || (audio.isCapturing && !audio.finish)) return;
  audio.finish = undefined;
  audio.path.reset();
  audio.isCapturing = true;
  if (audio.path.node) audio.source?.connect(audio.path.node);
}

/** Ends the capture, and returns whether all captured sound was delivered. Simultaneous calls share the result. */
export async function finishRealtimeCapture(): Promise<boolean> {
  const isCurrent = channelGuard();
  const { audio, managed } = channel;
  const finish = (audio.finish ??= flushCapture(audio));
  const isComplete = await finish;
  // The capture may have started again during the `await`.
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
