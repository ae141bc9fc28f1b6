import { errorCode, errorStatus } from '#transport/failures/errors.ts';

/** Whether nobody may see anything behind the link any more. */
export const isLinkGone = (failure: unknown): boolean =>
  [403, 404, 410].includes(errorStatus(failure) ?? 0) ||
  /SHARE_(EXPIRED|NOT_FOUND)$/.test(errorCode(failure));
