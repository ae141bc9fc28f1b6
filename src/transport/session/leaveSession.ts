import { appCallbacks, type Leave } from '#transport/appCallbacks.ts';
import { resetSession } from './generation.ts';
import { forgetOwnRecords } from './userStorage.ts';
import { clearImpersonation } from './storedImpersonation.ts';

async function forgetFiles(userId: number): Promise<void> {
  // What forgets them has come with the frame around the pages, so that it is there without a network, too.
  const { forgetDraftFiles } = await import('./draftFiles.ts');
  await forgetDraftFiles(userId);
}

/**
 * The way out of every session, once its tokens are gone: what its user was typing and recording is kept, then what is to
 * be forgotten goes, and the page starts anew when the sound is safe.
 */
export function leaveSession({ userId, ...leave }: Leave): void {
  resetSession();
  // With what was typed last by whoever acted as another user.
  clearImpersonation();
  let until = leave.until;
  if (userId !== undefined && leave.forget) {
    forgetOwnRecords(userId, leave.forget);
    // The device may keep no files at all.
    if (leave.forget === 'device') until = Promise.allSettled([until, forgetFiles(userId)]);
  }
  appCallbacks.startAnew({ ...leave, until });
}
