import { repeatOnline } from '#base/repeatOnline.ts';
import { untilIdle } from '#base/whenIdle.ts';
import { replayDatabase } from './replayDatabase.ts';

const interval = 60_000;

/** Sends the videos that interrupted broadcasts of the user have left on this device. Returns what ends that. */
export const startReplayRecovery = (userId: number): (() => void) =>
  repeatOnline(async () => {
    await untilIdle();
    const databases = await indexedDB.databases();
    if (!databases.some(({ name }) => name === replayDatabase)) return;
    const { recoverConferenceReplayUploads } = await import('./recoverReplays.ts');
    await recoverConferenceReplayUploads(userId);
  }, interval);
