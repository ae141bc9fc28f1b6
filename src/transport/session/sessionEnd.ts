import { lastingText } from './lastingText.ts';

export type SessionEnd = 'signedOut' | 'accountDeleted';

/** How a user has left this device, until they are back. Every window of theirs looks here, however long it has slept. */
export const sessionEnd = (userId: number) => lastingText(`vorlane.session_end.${userId}`);
