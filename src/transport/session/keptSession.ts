/** The refresh token of a session, and its user. */
export interface KeptSession {
  token: string;
  /** Undefined if the token doesn't contain the user's id. */
  userId?: number;
}

/**
 * The name of the database with copies of the tokens, in case local storage loses them. The database exists only after
 * a sign-in in this browser.
 */
export const sessionDatabase = 'vorlane-session';
