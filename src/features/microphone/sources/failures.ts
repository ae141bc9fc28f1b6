import { isAbortError } from '#transport/failures/errors.ts';
import type { PermissionOutcome } from '../devices/permissionStates.ts';
import { UserFacingError } from '../userFacingError.ts';

/** Thrown if a missing permission prevents a recording. The message is for the user, who can open the settings. */
export class RecordingPermissionError extends UserFacingError {
  override name = 'RecordingPermissionError';

  constructor(
    readonly permission: 'microphone' | 'system-audio',
    message: string,
  ) {
    super(message);
  }
}

/** Thrown if the user was asked for a permission and hasn't granted it. The user needs no message about that. */
export class RecordingGateAbort extends Error {
  override name = 'RecordingGateAbort';

  constructor(readonly result: Exclude<PermissionOutcome, 'granted'>) {
    super('recording gate not granted');
  }
}

/** Whether the user has cancelled, so that there is no failure to report. */
export const isGivenUp = (failure: unknown): boolean =>
  failure instanceof RecordingGateAbort || isAbortError(failure);
