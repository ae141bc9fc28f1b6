import { t } from '#i18n/texts.ts';

/** Somebody has changed it since it was shown. */
export class ChangedElsewhere extends Error {}

/** The service deletes whatever it is told to, also what somebody else has just written: nobody has seen that. */
export function expectSeen(shown: object, latest: object): void {
  if (JSON.stringify(latest) !== JSON.stringify(shown)) throw new ChangedElsewhere();
}

export const deletionFailure = (failure: unknown): string =>
  t(failure instanceof ChangedElsewhere ? 'profile.resourceConflict' : 'common.deleteFailed');
