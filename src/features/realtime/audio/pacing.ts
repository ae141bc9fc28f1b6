import { channel } from '../channel/channel.ts';
import { AudioSendPacer } from './pacer.ts';
import { sendNextRealtimeFrame } from './sendFrame.ts';

/** Frames of 200 ms: a backlog is caught up at twice the speed at which people speak. */
const pacer = new AudioSendPacer({
  interval: 100,
  burst: 10,
  step: () => sendNextRealtimeFrame(wakeAudioPacer),
  isPending: () => channel.queue.length > 0 || channel.managed !== undefined,
});

/** Sends what may be sent now. */
export function wakeAudioPacer(): void {
  pacer.wake();
}

export function cancelAudioPacer(): void {
  pacer.cancel();
}

export function resetAudioPacer(): void {
  pacer.reset();
}
