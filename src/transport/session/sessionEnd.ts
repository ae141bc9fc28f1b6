import { lastingText } from './lastingText.ts';

export type SessionEnd = 'signedOut' | 'accountDeleted';

/**
 * Returns the stored text that says how a user has left this device. The text is removed when the user signs in again.
 * All windows of the user read it, even after a long sleep of the device.
 */
export const sessionEnd = (userId: number) => lastingText(`vorlane.session_end.${userId}`);
