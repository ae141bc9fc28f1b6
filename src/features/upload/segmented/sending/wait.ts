import { abortableDelay, abortError } from '#base/abortable.ts';
import { withTimeout } from '#hosts/withTimeout.ts';
import { isHttpError, isNetworkFailure } from '#transport/failures/errors.ts';
import { RecordingUploadRefusal } from '../../recording/retryable.ts';
import {
  SegmentedRecordingFinalizationPendingError,
  SegmentedRecordingUploadPendingError,
} from '../failures.ts';
import { runSegmentedRecordingSync } from './passes.ts';
import { currentPeriod } from '../period.ts';
import { segmentedRecordings } from '../device/segmentedDatabase.ts';
import { untilStopped } from './untilStopped.ts';

const patienceMs = 180_000;
const pauseMs = 2000;

/** The moment in which the recording has ended up, told once. */
export function takeAttachedMoment(localId: string): number | undefined {
  const { attached } = currentPeriod();
  const momentId = attached.get(localId);
  attached.delete(localId);
  return momentId;
}

/** Whether no answer came, so that the next try may bring one. */
const isUnanswered = (failure: unknown): boolean =>
  isNetworkFailure(failure) || (isHttpError(failure) && failure.code === 'ECONNABORTED');

/** Waits until the recording is in its moment, and gives the id of that. The upload goes on when the waiting ends. */
export async function waitForSegmentedRecordingUpload(
  localId: string,
  signal?: AbortSignal,
): Promise<number> {
  const deadline = Date.now() + patienceMs;
  const left = () => deadline - Date.now();
  while (left() > 0) {
    if (signal?.aborted) throw abortError(signal);
    const attached = takeAttachedMoment(localId);
    if (attached !== undefined) return attached;
    let failure: unknown;
    let momentId: number | undefined;
    try {
      const pass = withTimeout(runSegmentedRecordingSync(localId), left(), 'The time is over');
      momentId = await untilStopped(pass, signal);
    } catch (thrown) {
      if (signal?.aborted) throw thrown;
      failure = thrown;
    }
    const manifest = await segmentedRecordings.getManifest(localId);
    // Asked last: what a pass of somebody else has delivered is no longer on this device.
    momentId = takeAttachedMoment(localId) ?? momentId;
    if (momentId !== undefined) return momentId;
    if (failure && manifest?.phase === 'FINALIZING')
      throw new SegmentedRecordingFinalizationPendingError(
        'Cloud finalization is awaiting a status update',
      );
    if (left() <= 0) break;
    if (failure && !isUnanswered(failure)) throw failure;
    if (!manifest || manifest.phase === 'FAILED')
      throw failure ?? new RecordingUploadRefusal(manifest?.error ?? 'Recording upload failed');
    const pause = Math.max(pauseMs, (manifest.nextRetryAt ?? 0) - Date.now());
    if (pause >= left()) break;
    await abortableDelay(pause, signal);
  }
  const attached = takeAttachedMoment(localId);
  if (attached !== undefined) return attached;
  const manifest = await segmentedRecordings.getManifest(localId);
  throw manifest?.phase === 'FINALIZING'
    ? new SegmentedRecordingFinalizationPendingError(
        'Recording finalization will continue in the background',
      )
    : new SegmentedRecordingUploadPendingError('Recording upload is waiting for network recovery');
}
