import { t } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { isOutdatedError } from '#transport/failures/errors.ts';

/** Says so where another device has changed or deleted meanwhile what was to be changed. */
export const conflictMessage = (failure: unknown): string | undefined =>
  isOutdatedError(failure) ? t('profile.resourceConflict') : undefined;

/** Why a change was not saved. `fallback` says what was tried, where nothing closer is known. */
export const changeFailure = (failure: unknown, fallback: string): string =>
  conflictMessage(failure) ?? errorMessage(failure, fallback);
