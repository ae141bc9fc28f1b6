import { isAbortError } from '#transport/failures/errors.ts';
import type { PermissionOutcome } from '../devices/permissionStates.ts';
import { UserFacingError } from '../userFacingError.ts';

/** A permission that keeps a recording from starting. Its message is for the user, who can open the settings for it. */
export class RecordingPermissionError extends UserFacingError {
  override name = 'RecordingPermissionError';

  constructor(
    readonly permission: 'microphone' | 'system-audio',
    message: string,
  ) {
    super(message);
  }
}

/** The user was asked for a permission and did not give it. They know, so nobody tells them. */
export class RecordingGateAbort extends Error {
  override name = 'RecordingGateAbort';

  constructor(readonly result: Exclude<PermissionOutcome, 'granted'>) {
    super('recording gate not granted');
  }
}

/** Whether nothing has failed: somebody did not want to go on. */
export const isGivenUp = (failure: unknown): boolean =>
  failure instanceof RecordingGateAbort || isAbortError(failure);
