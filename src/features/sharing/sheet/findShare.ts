import { shareApi } from '#models/shares/api.ts';
import type { ShareContentModeName } from '#models/shares/shareLiveProjection.ts';
import type { ShareHistoryItem } from '#models/shares/shareMappers.ts';
import { advancing, collectAllPages } from '#transport/calls/pages.ts';
import { ignoreNotFound } from '#transport/failures/errors.ts';

const hasExpired = ({ expires_at }: ShareHistoryItem, now: number): boolean =>
  expires_at !== undefined && Date.parse(expires_at) <= now;

export const isOpen = (share: ShareHistoryItem, now = Date.now()): boolean =>
  !share.revoked_at && !hasExpired(share, now);

/** All links to the moment that still work, the newest first. */
export async function openShares(momentId: number): Promise<ShareHistoryItem[]> {
  const shares = await collectAllPages(
    advancing((pageToken) => shareApi.listShares(momentId, pageToken)),
  );
  return shares.filter((share) => isOpen(share));
}

/**
 * The link in which the moment is sent: the one that lets others hear it, or else the one that is shown already. The code
 * on a card leads to a link of its own, which shows nothing that still grows, and is never heard.
 */
export async function findSentShare(
  shares: ShareHistoryItem[],
  mode: ShareContentModeName,
  { signal, before }: { signal: AbortSignal; before?: ShareHistoryItem },
): Promise<ShareHistoryItem | undefined> {
  const alike = shares.filter(({ content_mode }) => content_mode === mode);
  const sent =
    alike.find(({ include_recording }) => include_recording) ??
    alike.find(({ token }) => token === before?.token) ??
    alike.find(({ invite_text }) => invite_text || mode === 'follow_recording');
  if (sent) return sent;
  // Where no invitation could be written, only the link itself tells what it was made for.
  for (const share of alike) {
    const shown = await shareApi.getShare(share.token).catch(ignoreNotFound);
    signal.throwIfAborted();
    if (shown?.channel === 'link') return share;
  }
  return undefined;
}

export async function createShare(
  momentId: number,
  mode: ShareContentModeName,
): Promise<ShareHistoryItem> {
  const created = await shareApi.createShare(momentId, { content_mode: mode });
  return { ...created, created_at: new Date().toISOString(), invite_text: '' };
}

/** Whoever has any link to the moment hears its recording no more. */
export async function silenceShares(momentId: number): Promise<void> {
  const heard = (await openShares(momentId)).filter((share) => share.include_recording);
  await Promise.all(
    heard.map(({ token }) =>
      shareApi.updateShare(token, { include_recording: false }).catch(ignoreNotFound),
    ),
  );
}

/** Ends every link to the moment, whatever it was made for: whoever asks for that does not think of one address. */
export async function endSharing(momentId: number): Promise<void> {
  const shares = await openShares(momentId);
  await Promise.all(shares.map(({ token }) => shareApi.revokeShare(token).catch(ignoreNotFound)));
}
