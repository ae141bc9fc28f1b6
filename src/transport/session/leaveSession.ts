import { hooks } from '#transport/hooks.ts';
import { forgetDraftFiles } from './draftFiles.ts';
import { resetSession } from './generation.ts';
import { forgetOwnRecords } from './ownRecords.ts';

export interface Leave {
  /** Whose session it was. */
  userId?: number;
  /** Its user has ended it: nothing of them stays on the device but what waits for their return. */
  forget?: boolean;
  /** Why it has ended, or that it has: the sign-in page shows it. */
  reason?: string;
  /** What this page must still see done. */
  until?: Promise<unknown>;
}

/**
 * The way out of every session, once its tokens are gone: what its user was typing and recording is kept, then what is to
 * be forgotten goes, and the page starts anew when the sound is safe.
 */
export function leaveSession({ userId, ...leave }: Leave): void {
  resetSession();
  if (!leave.forget || userId === undefined) return hooks.startAnew(leave);
  forgetOwnRecords(userId);
  // The device may keep no files at all.
  const forgotten = forgetDraftFiles(userId).catch(() => {});
  hooks.startAnew({ ...leave, until: Promise.all([leave.until, forgotten]) });
}
