import { parseUrl } from '#base/parseUrl.ts';
import type { ConferenceReplayAccessRecord } from '#models/conferences/replayAccess.ts';

/** Whether two addresses lead to the same file. Their signatures may differ. */
function isSameFile(one: string, other: string): boolean {
  const [first, second] = [parseUrl(one), parseUrl(other)];
  return (
    first !== undefined && first.origin === second?.origin && first.pathname === second.pathname
  );
}

/** Returns the new access, but keeps addresses in use, so that the player doesn't load the same file again. */
export function mergeReplayAccess(
  used: ConferenceReplayAccessRecord | undefined,
  answered: ConferenceReplayAccessRecord,
): ConferenceReplayAccessRecord {
  if (!used || Date.parse(used.expires_at) <= Date.now()) return answered;
  const parts = answered.parts.map((part) => {
    const usedPart = used.parts.find(({ part_number }) => part_number === part.part_number);
    const isKept = usedPart && isSameFile(usedPart.playback_url, part.playback_url);
    return isKept ? { ...part, playback_url: usedPart.playback_url } : part;
  });
  const hasKept = parts.some((part, index) => part !== answered.parts[index]);
  const endsEarlier = Date.parse(used.expires_at) < Date.parse(answered.expires_at);
  return {
    ...answered,
    parts,
    expires_at: hasKept && endsEarlier ? used.expires_at : answered.expires_at,
  };
}
