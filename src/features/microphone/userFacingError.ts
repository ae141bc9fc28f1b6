/** A failure that tells the user, in their language, what is wrong. */
export class UserFacingError extends Error {
  override name = 'SpokenError';
}
