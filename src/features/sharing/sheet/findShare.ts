import { shareApi } from '#models/shares/api.ts';
import type { ShareContentModeName } from '#models/shares/shareLiveProjection.ts';
import type { ShareHistoryItem } from '#models/shares/shareMappers.ts';
import { withCursorCheck, collectAllPages } from '#transport/calls/pages.ts';
import { ignoreNotFound } from '#transport/failures/errors.ts';

const hasExpired = ({ expires_at }: ShareHistoryItem, now: number): boolean =>
  expires_at !== undefined && Date.parse(expires_at) <= now;

export const isOpen = (share: ShareHistoryItem, now = Date.now()): boolean =>
  !share.revoked_at && !hasExpired(share, now);

/** Returns all links to the moment that still work, newest first. */
export async function listOpenShares(momentId: number): Promise<ShareHistoryItem[]> {
  const shares = await collectAllPages(
    withCursorCheck((pageToken) => shareApi.listShares(momentId, pageToken)),
  );
  return shares.filter((share) => isOpen(share));
}

/**
 * Returns the link to send to others. Prefers a link with the recording, and then `before`, the link that the user
 * already sees. Never returns the link of a poster.
 */
export async function findShareToSend(
  shares: ShareHistoryItem[],
  mode: ShareContentModeName,
  { signal, before }: { signal: AbortSignal; before?: ShareHistoryItem },
): Promise<ShareHistoryItem | undefined> {
  const alike = shares.filter(({ content_mode }) => content_mode === mode);
  // Posters link neither to the sound nor to a running recording.
  const sent =
    alike.find(({ include_recording }) => include_recording) ??
    alike.find(({ token }) => token === before?.token) ??
    alike.find(({ invite_text }) => invite_text || mode === 'follow_recording');
  if (sent) return sent;
  // A link without an invitation text may belong to a poster. The list doesn't say so, so load each share.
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

/** Removes the recording from all links to the moment. */
export async function removeSharedRecording(momentId: number): Promise<void> {
  const withRecording = (await listOpenShares(momentId)).filter((share) => share.include_recording);
  await Promise.all(
    withRecording.map(({ token }) =>
      shareApi.updateShare(token, { include_recording: false }).catch(ignoreNotFound),
    ),
  );
}

/**
 * Ends all links to the moment, including those on posters, because the user no longer wants to share the moment at
 * all.
 */
export async function endSharing(momentId: number): Promise<void> {
  const shares = await listOpenShares(momentId);
  await Promise.all(shares.map(({ token }) => shareApi.revokeShare(token).catch(ignoreNotFound)));
}
