import { lastingText } from './lastingText.ts';

export type SessionEnd = 'signedOut' | 'accountDeleted';

/**
 * Returns the stored text that says how a user's session on this device ended. The next sign-in of the user removes the
 * text.
 */
export const sessionEnd = (userId: number) => lastingText(`vorlane.session_end.${userId}`);
