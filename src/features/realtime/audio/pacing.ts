import { channel } from '../channel/channel.ts';
import { AudioSendPacer } from './pacer.ts';
import { sendNextRealtimeFrame } from './sendFrame.ts';

/** Sends a frame of 200 ms every 100 ms, so a backlog is sent twice as fast as it was recorded. */
const pacer = new AudioSendPacer({
  intervalMs: 100,
  burst: 10,
  step: () => sendNextRealtimeFrame(wakeAudioPacer),
  isPending: () => channel.queue.length > 0 || channel.managed !== undefined,
});

/** Sends the waiting frames, as far as they may be sent now. */
export function wakeAudioPacer(): void {
  pacer.wake();
}

export function cancelAudioPacer(): void {
  pacer.cancel();
}

export function resetAudioPacer(): void {
  pacer.reset();
}
