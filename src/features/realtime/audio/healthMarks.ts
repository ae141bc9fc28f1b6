import { channel } from '../channel/channel.ts';

/** Sound gets its time to come in and go out again, and the service to answer, after a break that was not theirs. */
export function resetAudioHealthMarks(): void {
  const now = Date.now();
  Object.assign(channel.audio, { capturedAt: now, enqueuedAt: now, sentAt: now, isStalled: false });
  channel.progress.resume(now);
  channel.counters.backpressureSince = 0;
}
