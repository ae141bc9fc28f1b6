import { storedKeys, storedText } from '#base/stored.ts';

const keyStart = 'vorlane.session_end.';

/**
 * Returns the stored text that exists after a user has signed out on this device. The next sign-in of the user removes
 * the text.
 */
export const sessionEnd = (userId: number) => storedText(keyStart + userId);

/** Returns the ids of all users who have signed out on this device and haven't signed in again. */
export const signedOutUsers = (): number[] =>
  storedKeys(keyStart).map((key) => Number(key.slice(keyStart.length)));
