import { useAuthStore } from '#features/account/session/authStore.ts';
import { heldLocks } from '#base/locks.ts';
import { useLeftReplays } from './leftReplays.ts';
import { replayLock } from './sendReplayParts.ts';
import { allReplayManifests } from './stagedReplays.ts';

/** Lets their user know which videos the service does not have, or not whole. One that is still being filmed is not left. */
export async function showLeftReplays(userId: number): Promise<void> {
  const [manifests, held] = await Promise.all([allReplayManifests(), heldLocks()]);
  // Somebody else may have signed in meanwhile.
  if (useAuthStore.getState().user?.id !== userId) return;
  const { show } = useLeftReplays.getState();
  show(
    manifests.filter(
      ({ ownerUserId, replayUploadId }) =>
        ownerUserId === userId && !held.includes(replayLock(replayUploadId)),
    ),
  );
}
