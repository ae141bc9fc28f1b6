/*
 * Turns a code for why a recording can't begin or continue into an error that carries a message
 * for the user. The text is looked up when the error is created, and the code stays readable on
 * it. Personal recordings also let the underlying failure influence the text, while conference
 * sessions go by the code alone.
 */
import { UserFacingError } from '#features/microphone/userFacingError.ts';
import { t } from '#i18n/texts.ts';
import { isNetworkFailure } from '#transport/failures/errors.ts';

export type PersonalContinuityCode =
  | 'network_unavailable'
  | 'protocol_unavailable'
  | 'recovery_failed'
  | 'metadata_unavailable'
  | 'owned_elsewhere'
  | 'recording_stopping'
  | 'recording_finished'
  | 'audio_format_changed';

/** Whether the browser forbids this site to store data, or the device is full. */
const isStorageFailure = (cause: unknown): boolean =>
  cause instanceof DOMException && ['SecurityError', 'QuotaExceededError'].includes(cause.name);

function personalMessage(code: PersonalContinuityCode, cause: unknown): string {
  // The order matters, because the cause outranks the codes below it: `recovery_failed` with a
  // `QuotaExceededError` as its cause gives the local file text, not the general one at the end.
  if (code === 'network_unavailable' || isNetworkFailure(cause)) return t('common.networkError');
  if (isStorageFailure(cause)) return t('errors.createLocalFile');
  if (code === 'protocol_unavailable') return t('errors.recordingProtocolUnavailable');
  if (code === 'owned_elsewhere') return t('errors.recordingElsewhere');
  // Codes without a branch of their own, such as `recording_finished`, end here, so the compiler
  // doesn't report a new code that was forgotten.
  return t('errors.recordingContinuationUnavailable');
}

/** Thrown if a recording of the user can't begin or continue. */
export class PersonalRecordingContinuityError extends UserFacingError {
  override name = 'PersonalRecordingContinuityError';

  constructor(
    readonly code: PersonalContinuityCode,
    readonly recoveryCause?: unknown,
  ) {
    super(personalMessage(code, recoveryCause));
  }
}

const conferenceMessageKeys = {
  identity_mismatch: 'conference.continuity.identityMismatch',
  credentials_missing: 'conference.continuity.credentialsMissing',
  protocol_unavailable: 'conference.continuity.protocolUnavailable',
  owned_elsewhere: 'conference.continuity.ownedElsewhere',
  recording_stopping: 'conference.continuity.stopping',
  recording_finished: 'conference.continuity.finished',
  metadata_unavailable: 'conference.continuity.metadataUnavailable',
  audio_format_changed: 'conference.continuity.audioFormatChanged',
} as const;

/**
 * Derived from the keys of the table, so a code can't exist without a message key.
 */
export type ConferenceContinuityCode = keyof typeof conferenceMessageKeys;

/** Thrown if the recording of a conference session can't begin or continue. */
export class ConferenceRecordingContinuityError extends UserFacingError {
  override name = 'ConferenceRecordingContinuityError';

  constructor(readonly code: ConferenceContinuityCode) {
    super(t(conferenceMessageKeys[code]));
  }
}
