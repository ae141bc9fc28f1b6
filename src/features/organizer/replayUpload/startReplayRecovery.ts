import { pollWhileOnline } from '#base/pollWhileOnline.ts';
import { untilIdle } from '#base/whenIdle.ts';
import { hasReplays } from './replayDatabase.ts';

const intervalMs = 60_000;

/**
 * Regularly uploads the videos that interrupted broadcasts have left on this device. Returns a function that stops
 * this.
 */
export const startReplayRecovery = (userId: number): (() => void) =>
  pollWhileOnline(async () => {
    await untilIdle();
    if (!(await hasReplays())) return;
    const { recoverConferenceReplayUploads } = await import('./recoverReplays.ts');
    await recoverConferenceReplayUploads(userId);
  }, intervalMs);
