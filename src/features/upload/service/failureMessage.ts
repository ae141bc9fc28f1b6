import { UserFacingError } from '#features/microphone/userFacingError.ts';
import { t } from '#i18n/texts.ts';
import { PermanentUploadError } from '#models/assets/uploadErrors.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';

const isForUser = (failure: unknown): failure is Error =>
  failure instanceof PermanentUploadError || failure instanceof UserFacingError;

/** What the user reads about a recording that has not arrived. What the upload itself finds wrong helps nobody else. */
export const uploadFailureMessage = (failure: unknown): string =>
  isForUser(failure) ? failure.message : errorMessage(failure, t('errors.saveRecordingFailed'));
