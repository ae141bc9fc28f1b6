import { errorMessage } from '#transport/failures/errorInfo.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { t } from '#i18n/texts.ts';
import type { TextKey } from '#i18n/keys.ts';
import { UserFacingError } from './userFacingError.ts';

const namedErrors: Record<string, TextKey> = {
  NotAllowedError: 'errors.micDenied',
  SecurityError: 'errors.micDenied',
  NotFoundError: 'errors.micNotFound',
  // WebKit's word for it.
  OverconstrainedError: 'errors.micNotFound',
  NotReadableError: 'errors.micBusy',
  TrackStartError: 'errors.micBusy',
};

/** What the user reads when a microphone cannot be had, if that is what has failed. */
export function microphoneErrorMessage(failure: unknown): string | undefined {
  if (failure instanceof UserFacingError) return failure.message;
  // What WebKit throws without a microphone is no Error.
  const known = namedErrors[(failure as Error | undefined)?.name ?? ''];
  return known && t(known);
}

/** What the user reads when anything fails on the way to a microphone. Browsers explain themselves in English only. */
export function captureErrorMessage(failure: unknown): string {
  const known = microphoneErrorMessage(failure);
  if (known) return known;
  if (!(failure instanceof DOMException)) return errorMessage(failure);
  reportUnexpectedError(failure);
  return t('errors.recordingStartFailed');
}
