import { storedText } from '#base/stored.ts';

/**
 * Returns the stored text that exists after a user has signed out on this device. The next sign-in of the user removes
 * the text.
 */
export const sessionEnd = (userId: number) => storedText(`vorlane.session_end.${userId}`);
