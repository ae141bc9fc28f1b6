import { useAuthStore } from '#features/account/session/authStore.ts';
import { heldLocks } from '#base/locks.ts';
import { useUnsentReplays } from './unsentReplays.ts';
import { replayLock } from './sendReplayParts.ts';
import { allReplayManifests } from './stagedReplays.ts';

/** Shows the user which videos haven't been uploaded completely. Videos that are still being recorded are left out. */
export async function showUnsentReplays(userId: number): Promise<void> {
  const [manifests, locks] = await Promise.all([allReplayManifests(), heldLocks()]);
  // Another user may have signed in while the videos were read from the database.
  if (useAuthStore.getState().user?.id !== userId) return;
  const { show } = useUnsentReplays.getState();
  show(
    manifests.filter(
      ({ ownerUserId, replayUploadId }) =>
        ownerUserId === userId && !locks.includes(replayLock(replayUploadId)),
    ),
  );
}
