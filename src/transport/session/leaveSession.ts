import { appCallbacks, type Leave } from '#transport/appCallbacks.ts';
import { resetSession } from './generation.ts';
import { forgetOwnRecords } from './userStorage.ts';
import { clearImpersonation } from './storedImpersonation.ts';

/**
 * Ends a session whose tokens have been removed. Stores unsaved text and the recording, removes data that must not stay
 * on the device, and reloads the page.
 */
export function leaveSession({ userId, ...leave }: Leave): void {
  resetSession();
  // Also removes text that an administrator has written as another user.
  clearImpersonation();
  if (userId !== undefined && leave.forget) forgetOwnRecords(userId, leave.forget);
  appCallbacks.reloadAfterSession(leave);
}
