import { shareApi } from '#models/shares/api.ts';
import type { ShareContentModeName } from '#models/shares/shareLiveProjection.ts';
import type { ShareHistoryItem } from '#models/shares/shareMappers.ts';
import { advancing, collectAllPages } from '#transport/calls/pages.ts';
import { ignoreNotFound } from '#transport/failures/errors.ts';

const hasExpired = ({ expires_at }: ShareHistoryItem, now: number): boolean =>
  expires_at !== undefined && Date.parse(expires_at) <= now;

export const isOpen = (share: ShareHistoryItem, now = Date.now()): boolean =>
  !share.revoked_at && !hasExpired(share, now);

/**
 * The newest link to the moment that still works and shows it in that way. One with an invitation was sent to people, and
 * goes before those that may have been made for the code on a card. No more is read than it takes to find it.
 */
export async function findUsableShare(
  momentId: number,
  mode: ShareContentModeName,
  signal: AbortSignal,
): Promise<ShareHistoryItem | undefined> {
  let uninvited: ShareHistoryItem | undefined;
  let pageToken = '';
  do {
    const page = await shareApi.listShares(momentId, pageToken);
    for (const share of page.items.filter((item) => isOpen(item))) {
      if (share.content_mode !== mode) continue;
      // Cards come without an invitation, and show nothing that still grows.
      if (share.invite_text || mode === 'follow_recording') return share;
      uninvited ??= share;
    }
    pageToken = page.next_page_token;
  } while (pageToken && !signal.aborted);
  return uninvited;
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
