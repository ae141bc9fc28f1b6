import { useRefusedReplays } from './refusedReplays.ts';
import { allReplayManifests } from './stagedReplays.ts';

/** Lets their user know which videos only this device has, and will have. */
export async function showRefusedReplays(userId: number): Promise<void> {
  const { show } = useRefusedReplays.getState();
  const manifests = await allReplayManifests();
  show(manifests.filter(({ ownerUserId, isRefused }) => isRefused && ownerUserId === userId));
}
