/** An error whose message is for the user, in their language. */
export class UserFacingError extends Error {
  override name = 'SpokenError';
}
