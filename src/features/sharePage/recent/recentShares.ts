import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';

/** A share link that was opened on this device. */
export interface RecentShare {
  token: string;
  title: string;
  /** Type of the moment in the user's language, such as "Note". */
  typeLabel: string;
  /** Milliseconds since the epoch. */
  openedAt: number;
}

const mostKept = 8;

export const isShareToken = (value: unknown): value is string =>
  typeof value === 'string' && /^[\w-]{20,128}$/.test(value);

const isRecentShare = (value: unknown): value is RecentShare =>
  isRecord(value) &&
  isShareToken(value.token) &&
  typeof value.title === 'string' &&
  typeof value.typeLabel === 'string' &&
  Number.isFinite(value.openedAt);

/** Returns the newest links in order, without duplicates. */
function inOrder(shares: RecentShare[]): RecentShare[] {
  const newest = shares.toSorted((one, other) => other.openedAt - one.openedAt);
  return newest
    .filter(({ token }, index) => newest.findIndex((each) => each.token === token) === index)
    .slice(0, mostKept);
}

const stored = storedRecord('vorlane.recent_shares', (kept) =>
  Array.isArray(kept)
    ? inOrder(
        kept.filter(isRecentShare).map(({ token, title, typeLabel, openedAt }) => ({
          token,
          title,
          typeLabel,
          openedAt,
        })),
      )
    : [],
);

export const readRecentShares = (): RecentShare[] => stored.read();

/** Stores a link that was opened. A link that is already stored gets the new time. */
export function addRecentShare(share: RecentShare): void {
  if (!isRecentShare(share)) return;
  const others = readRecentShares().filter(({ token }) => token !== share.token);
  stored.write(inOrder([share, ...others]));
}
