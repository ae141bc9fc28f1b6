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
 * Ends a session whose tokens have been removed. First, the user's unsaved text and recording are stored. Then data
 * that must not stay on the device is removed, and the page reloads when all recordings are safe.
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
