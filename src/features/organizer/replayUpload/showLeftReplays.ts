import { useAuthStore } from '#features/account/session/authStore.ts';
import { useLeftReplays } from './leftReplays.ts';
import { allReplayManifests } from './stagedReplays.ts';

/** Lets their user know which videos the service does not have, or not whole. */
export async function showLeftReplays(userId: number): Promise<void> {
  const manifests = await allReplayManifests();
  // Somebody else may have signed in meanwhile.
  if (useAuthStore.getState().user?.id !== userId) return;
  const { show } = useLeftReplays.getState();
  show(manifests.filter(({ ownerUserId }) => ownerUserId === userId));
}
