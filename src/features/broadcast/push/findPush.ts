import type { ConferenceCdnEndpoint } from '#models/conferences/mediaAccess.ts';
import { PushUnsupportedError } from '../mediaErrors.ts';
import { loadPushLibrary } from './loadPushLibrary.ts';
import { pushTransportCandidates } from './pushCandidates.ts';

/**
 * Returns the library that pushes to these endpoints, and the transports that work in this browser. Throws if there is
 * no such transport.
 */
export async function findPush(endpoints: readonly ConferenceCdnEndpoint[]) {
  const library = await loadPushLibrary(endpoints);
  const candidates = await pushTransportCandidates(endpoints, (mode) => library.isSupported(mode));
  if (candidates.length === 0) throw new PushUnsupportedError();
  return { library, candidates };
}
