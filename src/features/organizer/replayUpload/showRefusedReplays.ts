import { useAuthStore } from '#features/account/session/authStore.ts';
import { useRefusedReplays } from './refusedReplays.ts';
import { allReplayManifests } from './stagedReplays.ts';

/** Lets their user know which videos only this device has, and will have. */
export async function showRefusedReplays(userId: number): Promise<void> {
  const manifests = await allReplayManifests();
  // Somebody else may have signed in meanwhile.
  if (useAuthStore.getState().user?.id !== userId) return;
  const { show } = useRefusedReplays.getState();
  show(manifests.filter(({ ownerUserId, isRefused }) => isRefused && ownerUserId === userId));
}
