import { abortableDelay } from '#base/abortable.ts';
import { isRetryableError } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { momentsApi } from '../api.ts';
import type { MomentDetail } from '../momentDetail.ts';

const readEvery = 2000;
/** After that many reads, what a finished moment still lacks will not come. */
const readsOfFinished = 7;

const isFinished = ({ moment }: MomentDetail): boolean =>
  moment.status === 'done' || moment.status === 'failed';

/**
 * Reads a moment again and again until it is done or has failed, and `isWhole`. Gives nothing when that does not happen,
 * or the session ends before.
 */
export async function followMoment(
  id: number,
  onRead: (detail: MomentDetail) => void,
  isWhole: (detail: MomentDetail) => boolean = () => true,
): Promise<MomentDetail | undefined> {
  const isSameSession = sessionGuard();
  for (let finished = 0; finished < readsOfFinished; await abortableDelay(readEvery)) {
    if (!isSameSession()) return undefined;
    try {
      const detail = await momentsApi.getMoment(id, ['document', 'transcript', 'recording_url']);
      onRead(detail);
      if (isFinished(detail) && isWhole(detail)) return detail;
      finished = isFinished(detail) ? finished + 1 : 0;
    } catch (failure) {
      if (!isRetryableError(failure)) return undefined;
    }
  }
  return undefined;
}
