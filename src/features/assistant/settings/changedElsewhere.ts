import { isSameJson } from '#base/isSameJson.ts';
import { t } from '#i18n/texts.ts';

/** Thrown if somebody else has changed an item since it was shown to the user. */
export class ChangedElsewhere extends Error {}

/**
 * Throws if an item has changed since it was shown to the user. Call this before deleting an item, because the service
 * doesn't check for changes.
 */
export function expectUnchanged(shown: object, latest: object): void {
  if (!isSameJson(latest, shown)) throw new ChangedElsewhere();
}

export const deletionFailure = (failure: unknown): string =>
  t(failure instanceof ChangedElsewhere ? 'profile.resourceConflict' : 'common.deleteFailed');
