import { thrownMessage } from '#base/thrownMessage.ts';
import type { ConferenceCdnEndpoint } from '#models/conferences/mediaAccess.ts';
import { MicrophoneCaptureError } from '../mediaErrors.ts';
import type { PushLibrary, PushMode } from './pushClient.ts';

export interface PushCandidate {
  mode: PushMode;
  url: string;
}

/** The transports for a push, the best first. */
const transports: { protocol: string; mode: PushMode }[] = [
  { protocol: 'webtransport', mode: 'webTransport' },
  { protocol: 'rtm', mode: 'rtm' },
];

/** Returns the transports that both the service and this browser support. */
export async function pushTransportCandidates(
  endpoints: readonly ConferenceCdnEndpoint[],
  isSupported: PushLibrary['isSupported'],
): Promise<PushCandidate[]> {
  const candidates: PushCandidate[] = [];
  for (const { protocol, mode } of transports) {
    const endpoint = endpoints.find((each) => each.protocol === protocol);
    if (endpoint && (await canUse(mode, isSupported))) candidates.push({ mode, url: endpoint.url });
  }
  return candidates;
}

async function canUse(mode: PushMode, isSupported: PushLibrary['isSupported']): Promise<boolean> {
  try {
    return await isSupported(mode);
  } catch {
    return false;
  }
}

/** Connects by the first transport that works. After each failure, `release` closes what the attempt has opened. */
export async function tryPushCandidates(
  candidates: readonly PushCandidate[],
  connect: (candidate: PushCandidate) => Promise<void>,
  release: () => void,
): Promise<void> {
  const failures: string[] = [];
  for (const candidate of candidates) {
    try {
      return await connect(candidate);
    } catch (failure) {
      release();
      // Don't try the other transports, because they would have no sound, either.
      if (failure instanceof MicrophoneCaptureError) throw failure;
      failures.push(`${candidate.mode}: ${thrownMessage(failure)}`);
    }
  }
  throw new Error(`Volcengine push failed on all supported transports (${failures.join('; ')})`);
}
