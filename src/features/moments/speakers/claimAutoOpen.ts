import { storedText } from '#base/stored.ts';

type Id = string | number;

const markOf = (momentId: number, userId: Id, reviewId: string) => {
  const [account, review] = [userId, reviewId].map(encodeURIComponent);
  return storedText(`vorlane.speaker-review.auto-opened:${account}:${momentId}:${review}`);
};

/** A voice that was not kept stays a suggestion when the review and its id are gone: that is no new question. */
const answered = 'answered';

/** Whether a review may open by itself. It does so once for each account, on whichever page comes first. */
export function claimSpeakerReviewAutoOpen(
  momentId: number,
  userId: Id = 'legacy',
  reviewId = 'legacy',
): boolean {
  const mark = markOf(momentId, userId, reviewId);
  if (mark.read()) return false;
  mark.write('1');
  if (reviewId !== 'legacy') markOf(momentId, userId, 'legacy').write(answered);
  return true;
}

/** For a review whose id is told late: what has opened once does not open again under the id. */
export function moveSpeakerReviewClaim(momentId: number, userId: Id, reviewId: string): void {
  const unnamed = markOf(momentId, userId, 'legacy');
  if (unnamed.read() !== '1') return;
  markOf(momentId, userId, reviewId).write('1');
  unnamed.write(answered);
}
