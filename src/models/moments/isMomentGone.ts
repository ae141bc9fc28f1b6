import { isNotFoundError } from '#transport/failures/errors.ts';
import { momentsApi } from './api.ts';

/** Whether somebody has deleted the moment. */
export const isMomentGone = (momentId: number): Promise<boolean> =>
  momentsApi.getMoment(momentId).then(() => false, isNotFoundError);
