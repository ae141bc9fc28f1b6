import { errorMessage } from '#transport/failures/errorInfo.ts';
import { t } from '#i18n/texts.ts';

/** What the user reads about a recording that has not arrived. Browsers explain themselves in English only. */
export const uploadFailureMessage = (failure: unknown): string =>
  failure instanceof DOMException ? t('errors.saveRecordingFailed') : errorMessage(failure);
