import { errorCode, isRefusedWith } from '#transport/failures/errors.ts';

/** Whether nobody may see anything behind the link any more. */
export const isLinkGone = (failure: unknown): boolean =>
  isRefusedWith(failure, 403, 404, 410) || /SHARE_(EXPIRED|NOT_FOUND)$/.test(errorCode(failure));
