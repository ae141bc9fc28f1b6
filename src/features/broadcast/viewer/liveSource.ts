import type { ConferenceCdnEndpoint } from '#models/conferences/mediaAccess.ts';

/** Where a live stream is played from, for a while. */
export interface PlaybackSource {
  url: string;
  /** When the address stops working. */
  expiresAt: string;
}

/** Gives the same stream under an address that is good for longer. */
export type RefreshSource = () => Promise<PlaybackSource>;

const retryDelays = [1000, 2000, 3000, 5000];

/** How long to wait after a failure, in milliseconds; the first is 1. */
export const liveRetryDelay = (failure: number): number => retryDelays[failure - 1] ?? 5000;

const renewalLead = 30_000;
/** A timer for later would run at once. */
const longestTimer = 2 ** 31 - 1;

/** In how many milliseconds to ask for a new address; nothing where nobody knows when the old one ends. */
export function sourceRefreshDelay(expiresAt: string, now: number): number | undefined {
  const expiry = Date.parse(expiresAt);
  if (Number.isNaN(expiry)) return undefined;
  return Math.min(Math.max(1000, expiry - now - renewalLead), longestTimer);
}

export type PlayProtocol = 'flv' | 'hls';

export const endpointOf = (endpoints: readonly ConferenceCdnEndpoint[], wanted: PlayProtocol) =>
  endpoints.find(({ protocol }) => protocol === wanted);

/** HLS where the browser plays it by itself, else what is faster. */
export function choosePlayProtocol(
  endpoints: readonly ConferenceCdnEndpoint[],
  playsHls: boolean,
): PlayProtocol | undefined {
  const order = playsHls ? (['hls', 'flv'] as const) : (['flv', 'hls'] as const);
  return order.find((protocol) => endpointOf(endpoints, protocol));
}
