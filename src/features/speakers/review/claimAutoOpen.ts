import { storedText } from '#base/stored.ts';

/** Whether a review may open by itself. It does so once for each account, on whichever page comes first. */
export function claimSpeakerReviewAutoOpen(
  momentId: number,
  userId: string | number = 'legacy',
  reviewId = 'legacy',
): boolean {
  const [account, review] = [userId, reviewId].map(encodeURIComponent);
  const mark = storedText(`vorlane.speaker-review.auto-opened:${account}:${momentId}:${review}`);
  if (mark.read() === '1') return false;
  mark.write('1');
  return true;
}
