import { errorCode } from '#transport/failures/errors.ts';

/** Whether a goal or a person was not saved because it is no longer as it was when it was read. */
export const isChangedElsewhere = (failure: unknown): boolean =>
  errorCode(failure) === 'PROFILE_RESOURCE_ETAG_MISMATCH';
