import { pollWhileOnline } from '#base/pollWhileOnline.ts';
import { untilIdle } from '#base/whenIdle.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { registerAppCallbacks } from '#transport/appCallbacks.ts';
import { hasReplays } from './replayDatabase.ts';

const intervalMs = 60_000;
/** A database that doesn't respond must not delay the sign-out. */
const patienceMs = 1000;

async function hasReplaysOf(userId: number): Promise<boolean> {
  if (!(await hasReplays())) return false;
  const { allReplayManifests } = await import('./stagedReplays.ts');
  return (await allReplayManifests()).some(({ ownerUserId }) => ownerUserId === userId);
}

registerAppCallbacks({
  async hasUnsentVideos(userId) {
    return (
      (await withSoftTimeout(
        hasReplaysOf(userId).catch(() => false),
        patienceMs,
      )) ?? false
    );
  },
});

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
