import { t } from '#texts/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { isStaleEditError } from '#transport/failures/errors.ts';

/** Why a change was not saved. `fallback` says what was tried, where nothing closer is known. */
export const changeFailure = (failure: unknown, fallback: string): string =>
  isStaleEditError(failure) ? t('profile.resourceConflict') : errorMessage(failure, fallback);
