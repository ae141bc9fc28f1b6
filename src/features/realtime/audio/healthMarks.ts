import { channel } from '../channel/channel.ts';

/** Sound gets its time to come in and go out again, after a break that was wanted. */
export function resetAudioHealthMarks(): void {
  const now = Date.now();
  Object.assign(channel.audio, { capturedAt: now, enqueuedAt: now, sentAt: now });
}
