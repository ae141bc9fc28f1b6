import { appCallbacks, type Leave } from '#transport/appCallbacks.ts';
import { resetSession } from './generation.ts';
import { forgetOwnRecords } from './userStorage.ts';
import { clearImpersonation } from './storedImpersonation.ts';

async function forgetFiles(userId: number): Promise<void> {
  // The frame around the pages has already loaded this module, so it is available without a network, too.
  const { forgetDraftFiles } = await import('./draftFiles.ts');
  await forgetDraftFiles(userId);
}

/**
 * Ends a session whose tokens have been removed. Stores unsaved text and the recording, removes data that must not stay
 * on the device, and reloads the page.
 */
export function leaveSession({ userId, ...leave }: Leave): void {
  resetSession();
  // Also removes text that an administrator has written as another user.
  clearImpersonation();
  let until = leave.until;
  if (userId !== undefined && leave.forget) {
    forgetOwnRecords(userId, leave.forget);
    // A device that can't store files has none to delete, so ignore errors.
    if (leave.forget === 'device') until = Promise.allSettled([until, forgetFiles(userId)]);
  }
  appCallbacks.reloadAfterSession({ ...leave, until });
}
