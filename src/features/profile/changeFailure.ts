import { t } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { isOutdatedError } from '#transport/failures/errors.ts';

/**
 * Returns a message if another device has changed or deleted the item in the meantime. Returns undefined after any
 * other error.
 */
export const conflictMessage = (failure: unknown): string | undefined =>
  isOutdatedError(failure) ? t('profile.resourceConflict') : undefined;

/** Returns the reason why a change wasn't saved, or `fallback` if the reason is unknown. */
export const changeFailure = (failure: unknown, fallback: string): string =>
  conflictMessage(failure) ?? errorMessage(failure, fallback);
