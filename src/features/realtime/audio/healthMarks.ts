import { channel } from '../channel/channel.ts';

/** Restarts the timeouts of the health checks, so that an interruption doesn't count as a failure. */
export function resetAudioHealthMarks(): void {
  const now = Date.now();
  Object.assign(channel.audio, { capturedAt: now, enqueuedAt: now, sentAt: now, isStalled: false });
  channel.progress.resume(now);
  channel.counters.backpressureSince = 0;
}
