import { UserFacingError } from '#features/microphone/userFacingError.ts';
import { t } from '#i18n/texts.ts';
import { PermanentUploadError } from '#models/assets/uploadErrors.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';

const isForUser = (failure: unknown): failure is Error =>
  failure instanceof PermanentUploadError || failure instanceof UserFacingError;

/**
 * Returns the message that users see if their recording couldn't be uploaded. Internal errors are replaced by a general
 * message.
 */
export const uploadFailureMessage = (failure: unknown): string =>
  isForUser(failure) ? failure.message : errorMessage(failure, t('errors.saveRecordingFailed'));
