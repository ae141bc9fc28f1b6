import { shareApi } from '#records/shares/api.ts';
import type { ShareContentModeName } from '#records/shares/shareLiveProjection.ts';
import type { ShareHistoryItem } from '#records/shares/shareMappers.ts';

export const hasExpired = ({ expires_at }: ShareHistoryItem, now: number): boolean =>
  expires_at !== undefined && Date.parse(expires_at) <= now;

/** The first link to the moment that still works and shows it in that way. No more is read than it takes to find it. */
export async function findUsableShare(
  momentId: number,
  mode: ShareContentModeName,
  signal: AbortSignal,
): Promise<ShareHistoryItem | undefined> {
  let pageToken = '';
  do {
    const page = await shareApi.listShares(momentId, pageToken);
    const now = Date.now();
    const usable = page.items.find(
      (share) => share.content_mode === mode && !share.revoked_at && !hasExpired(share, now),
    );
    if (usable) return usable;
    pageToken = page.next_page_token;
  } while (pageToken && !signal.aborted);
  return undefined;
}

export async function createShare(
  momentId: number,
  mode: ShareContentModeName,
): Promise<ShareHistoryItem> {
  const created = await shareApi.createShare(momentId, { content_mode: mode });
  return { ...created, created_at: new Date().toISOString(), invite_text: '' };
}
