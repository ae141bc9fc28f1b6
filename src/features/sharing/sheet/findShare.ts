import { shareApi } from '#models/shares/api.ts';
import { isLinkGone } from '#models/shares/isLinkGone.ts';
import type { ShareContentModeName } from '#models/shares/shareLiveProjection.ts';
import type { ShareHistoryItem } from '#models/shares/shareMappers.ts';
import { advancing, collectAllPages } from '#transport/calls/pages.ts';
import { ignoreNotFound } from '#transport/failures/errors.ts';

const hasExpired = ({ expires_at }: ShareHistoryItem, now: number): boolean =>
  expires_at !== undefined && Date.parse(expires_at) <= now;

export const isOpen = (share: ShareHistoryItem, now = Date.now()): boolean =>
  !share.revoked_at && !hasExpired(share, now);

/** Only the link itself tells that it was made for the code on a card. One that has ended meanwhile tells nothing. */
const isForPeople = ({ token }: ShareHistoryItem): Promise<boolean> =>
  shareApi.getShare(token).then(
    ({ channel }) => channel !== 'poster',
    (failure) => {
      if (isLinkGone(failure)) return false;
      throw failure;
    },
  );

/**
 * The newest link to the moment that was sent to people, still works and shows it in that way. No more is read than it
 * takes to find it.
 */
export async function findUsableShare(
  momentId: number,
  mode: ShareContentModeName,
  signal: AbortSignal,
): Promise<ShareHistoryItem | undefined> {
  const maybeOnCards: ShareHistoryItem[] = [];
  let pageToken = '';
  do {
    const page = await shareApi.listShares(momentId, pageToken);
    for (const share of page.items.filter((item) => isOpen(item))) {
      if (share.content_mode !== mode) continue;
      // Cards come without an invitation, and show nothing that still grows.
      if (share.invite_text || mode === 'follow_recording') return share;
      maybeOnCards.push(share);
    }
    pageToken = page.next_page_token;
  } while (pageToken && !signal.aborted);
  for (const share of maybeOnCards) if (!signal.aborted && (await isForPeople(share))) return share;
  return undefined;
}

export async function createShare(
  momentId: number,
  mode: ShareContentModeName,
): Promise<ShareHistoryItem> {
  const created = await shareApi.createShare(momentId, { content_mode: mode });
  return { ...created, created_at: new Date().toISOString(), invite_text: '' };
}

/** Ends every link to the moment, whatever it was made for: whoever asks for that does not think of one address. */
export async function endSharing(momentId: number): Promise<void> {
  const shares = await collectAllPages(
    advancing((pageToken) => shareApi.listShares(momentId, pageToken)),
  );
  await Promise.all(
    shares
      .filter((share) => isOpen(share))
      .map(({ token }) => shareApi.revokeShare(token).catch(ignoreNotFound)),
  );
}
