import { keepNewestKeys, storedKeys, storedText } from '#base/stored.ts';
import { ownKey, ownPrefix } from '#transport/session/userStorage.ts';

type Id = string | number;

const unnamed = 'legacy';
/** Nobody is asked about older ones any more. */
const mostKept = 500;

const marksOf = (momentId: number, userId: Id) =>
  `${ownKey('openedReviews', encodeURIComponent(userId), momentId)}:`;

const markOf = (momentId: number, userId: Id, reviewId: string) =>
  storedText(`${marksOf(momentId, userId)}${encodeURIComponent(reviewId)}`);

/** What remains of an answered review has no id, and is no new question. */
export const hasOpenedByItself = (
  momentId: number,
  userId: Id = 'legacy',
  reviewId = unnamed,
): boolean =>
  (reviewId === unnamed && storedKeys(marksOf(momentId, userId)).length > 0) ||
  markOf(momentId, userId, reviewId).read() === '1';

/** Whether a review may open by itself. It does so once for each account, on whichever page comes first. */
export function claimSpeakerReviewAutoOpen(
  momentId: number,
  userId: Id = 'legacy',
  reviewId = unnamed,
): boolean {
  if (hasOpenedByItself(momentId, userId, reviewId)) return false;
  markOf(momentId, userId, reviewId).write('1');
  keepNewestKeys(ownPrefix('openedReviews', encodeURIComponent(userId)), mostKept);
  return true;
}

/** For a review whose id is told late: what has opened once does not open again under the id. */
export function moveSpeakerReviewClaim(momentId: number, userId: Id, reviewId: string): void {
  const mark = markOf(momentId, userId, unnamed);
  if (mark.read() !== '1') return;
  markOf(momentId, userId, reviewId).write('1');
  mark.remove();
}
