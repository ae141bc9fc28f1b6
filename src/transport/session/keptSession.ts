/** The refresh token of a session, and whose it is. */
export interface KeptSession {
  token: string;
  /** Absent where the token does not say so. */
  userId?: number;
}

/** What local storage may lose of the sessions. Only who has signed in with this browser has it. */
export const sessionDatabase = 'vorlane-session';
