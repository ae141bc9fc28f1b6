/** The refresh token of a session, and its user. */
export interface KeptSession {
  token: string;
  /** Undefined if the token doesn't contain the user's id. */
  userId?: number;
}
