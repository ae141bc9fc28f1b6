import type { ConferenceCdnEndpoint } from '#models/conferences/mediaAccess.ts';

/** The address from which a live stream is played. It works only for some time. */
export interface PlaybackSource {
  url: string;
  /** The time at which the address stops working. */
  expiresAt: string;
}

/** Returns a new address of the same stream, which works for longer. */
export type RefreshSource = () => Promise<PlaybackSource>;

const retryDelaysMs = [1000, 2000, 3000, 5000];

/** Returns the delay after a failure, in milliseconds. `failure` is 1 for the first failure in a row. */
export const liveRetryDelay = (failure: number): number => retryDelaysMs[failure - 1] ?? 5000;

const renewalLeadMs = 30_000;
/** The longest delay that `setTimeout` supports. With a longer delay, the timer would fire at once. */
const longestTimerMs = 2 ** 31 - 1;

/** Returns the delay until a new address is needed, in milliseconds. Undefined if `expiresAt` is no valid time. */
export function sourceRefreshDelay(expiresAt: string, now: number): number | undefined {
  const expiry = Date.parse(expiresAt);
  if (Number.isNaN(expiry)) return undefined;
  return Math.min(Math.max(1000, expiry - now - renewalLeadMs), longestTimerMs);
}

export type PlayProtocol = 'flv' | 'hls';

export const endpointOf = (
  endpoints: readonly ConferenceCdnEndpoint[],
  wantedProtocol: PlayProtocol,
) => endpoints.find(({ protocol }) => protocol === wantedProtocol);

/** Prefers HLS if the browser has its own HLS player, otherwise FLV. Returns undefined if neither has an endpoint. */
export function choosePlayProtocol(
  endpoints: readonly ConferenceCdnEndpoint[],
  playsHls: boolean,
): PlayProtocol | undefined {
  const order = playsHls ? (['hls', 'flv'] as const) : (['flv', 'hls'] as const);
  return order.find((protocol) => endpointOf(endpoints, protocol));
}
