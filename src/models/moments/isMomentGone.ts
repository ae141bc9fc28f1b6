import { isNotFoundError } from '#transport/failures/errors.ts';
import { momentsApi } from './api.ts';

/** Whether the moment was deleted. Returns false if the request fails for another reason. */
export const isMomentGone = (momentId: number): Promise<boolean> =>
  momentsApi.getMoment(momentId).then(() => false, isNotFoundError);
