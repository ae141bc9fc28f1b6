import { pollWhileOnline } from '#base/pollWhileOnline.ts';
import { untilIdle } from '#base/whenIdle.ts';
import { hasReplays } from './replayDatabase.ts';

const interval = 60_000;

/** Sends the videos that interrupted broadcasts of the user have left on this device. Returns what ends that. */
export const startReplayRecovery = (userId: number): (() => void) =>
  pollWhileOnline(async () => {
    await untilIdle();
    if (!(await hasReplays())) return;
    const { recoverConferenceReplayUploads } = await import('./recoverReplays.ts');
    await recoverConferenceReplayUploads(userId);
  }, interval);
