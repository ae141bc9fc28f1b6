import { appCallbacks, type Leave } from '#transport/appCallbacks.ts';
import { resetSession } from './generation.ts';
import { deleteOwnRecords } from './userStorage.ts';

/**
 * Ends the session of this page, whose tokens the caller has removed. Stores unsaved text and the recording, removes
 * data that must not stay on the device, and reloads the page.
 */
export function leaveSession({ userId, ...leave }: Leave): void {
  resetSession();
  if (userId !== undefined && leave.forget) deleteOwnRecords(userId);
  appCallbacks.reloadAfterSession(leave);
}
