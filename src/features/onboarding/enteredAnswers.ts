import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import type { DeclaredProfile } from '#features/account/user/user.ts';

/** What the user has entered, sent or not: it outlasts a reload of the page. */
export const enteredAnswers = (userId: number) =>
  storedRecord(
    `vorlane.onboardingAnswers.${userId}`,
    (stored) => (isRecord(stored) ? (stored as unknown as DeclaredProfile) : undefined),
    () => window.sessionStorage,
  );
