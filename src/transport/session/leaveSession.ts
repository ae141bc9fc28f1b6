import { appCallbacks, type Leave } from '#transport/appCallbacks.ts';
import { resetSession } from './generation.ts';
import { forgetOwnRecords } from './userStorage.ts';
import { takeEndedToken } from './storedImpersonation.ts';
import { accessTokenUserId } from './tokens.ts';

async function forgetUser(userId: number): Promise<void> {
  forgetOwnRecords(userId);
  // What forgets them has come with the frame around the pages, so that it is there without a network, too.
  const { forgetDraftFiles } = await import('./draftFiles.ts');
  await forgetDraftFiles(userId);
}

/** What a user was helped with is not for the device of the administrator who has acted as them. */
export async function forgetHelpedUser(): Promise<void> {
  const token = takeEndedToken();
  const userId = token && accessTokenUserId(token);
  if (userId) await forgetUser(userId);
}

/**
 * The way out of every session, once its tokens are gone: what its user was typing and recording is kept, then what is to
 * be forgotten goes, and the page starts anew when the sound is safe.
 */
export function leaveSession({ userId, ...leave }: Leave): void {
  resetSession();
  const forgotten = [forgetHelpedUser()];
  if (userId !== undefined) {
    if (leave.forget === 'device') forgotten.push(forgetUser(userId));
    if (leave.forget === 'window') forgetOwnRecords(userId, 'window');
  }
  // The device may keep no files at all.
  const until = Promise.all([leave.until, Promise.allSettled(forgotten)]);
  appCallbacks.startAnew({ ...leave, until });
}
