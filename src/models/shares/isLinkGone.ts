import { errorCode, isRefusedWith } from '#transport/failures/errors.ts';

/** Whether the error means that the link no longer works for anybody. */
export const isLinkGone = (failure: unknown): boolean =>
  isRefusedWith(failure, 403, 404, 410) || /SHARE_(EXPIRED|NOT_FOUND)$/.test(errorCode(failure));
