import { isNotFoundError } from '#transport/failures/errors.ts';
import { momentsApi } from './api.ts';

/** Whether the moment was deleted. */
export const isMomentGone = (momentId: number): Promise<boolean> =>
  momentsApi.getMoment(momentId).then(() => false, isNotFoundError);
