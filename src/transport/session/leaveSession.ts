import { hooks } from '#transport/hooks.ts';
import { resetSession } from './generation.ts';
import { forgetOwnRecords } from './ownRecords.ts';
import { takeEndedToken } from './storedImpersonation.ts';
import { accessTokenUserId } from './tokens.ts';

export interface Leave {
  /** Whose session it was. */
  userId?: number;
  /**
   * Its user has ended it: nothing of them stays on the device but what waits for their return. Where another window has
   * seen to that, they may have come back since, and this one forgets only what it has written itself.
   */
  forget?: 'device' | 'window';
  /** Why it has ended, or that it has: the sign-in page shows it. */
  reason?: string;
  /** What this page must still see done. */
  until?: Promise<unknown>;
}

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
  hooks.startAnew({ ...leave, until });
}
