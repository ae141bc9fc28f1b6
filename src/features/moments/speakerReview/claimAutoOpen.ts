import { keepNewestKeys, storedKeys, storedText } from '#base/stored.ts';
import { ownKey, ownPrefix } from '#transport/session/userStorage.ts';

type Id = string | number;

const unnamed = 'legacy';
/** The number of opened reviews that are remembered per user. */
const mostKept = 5000;

const marksOf = (momentId: number, userId: Id) =>
  `${ownKey('openedReviews', encodeURIComponent(userId), momentId)}:`;

const markOf = (momentId: number, userId: Id, reviewId: string) =>
  storedText(`${marksOf(momentId, userId)}${encodeURIComponent(reviewId)}`);

/**
 * Whether a review has already opened automatically. A review without an id counts as opened if any review of the
 * moment has opened.
 */
export const hasOpenedByItself = (
  momentId: number,
  userId: Id = 'legacy',
  reviewId = unnamed,
): boolean =>
  (reviewId === unnamed && storedKeys(marksOf(momentId, userId)).length > 0) ||
  markOf(momentId, userId, reviewId).read() === '1';

/**
 * Returns whether a review may open automatically, and remembers that it has. Each review opens only once per user, on
 * the first page that calls this.
 */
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

/** Call this when an open review gets its id. Otherwise, the review would open again under that id. */
export function moveSpeakerReviewClaim(momentId: number, userId: Id, reviewId: string): void {
  const mark = markOf(momentId, userId, unnamed);
  if (mark.read() !== '1') return;
  markOf(momentId, userId, reviewId).write('1');
  mark.remove();
}
