import type { ConferenceCdnEndpoint } from '#models/conferences/mediaAccess.ts';
import { PushUnsupportedError } from '../mediaErrors.ts';
import { loadPushLibrary } from './loadPushLibrary.ts';
import { pushTransportCandidates } from './pushCandidates.ts';

/** What pushes to these endpoints, and the ways to do so, of which there is at least one. */
export async function findPush(endpoints: readonly ConferenceCdnEndpoint[]) {
  const library = await loadPushLibrary(endpoints);
  const candidates = await pushTransportCandidates(endpoints, (mode) => library.isSupported(mode));
  if (candidates.length === 0) throw new PushUnsupportedError();
  return { library, candidates };
}
