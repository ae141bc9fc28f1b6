import { ifFree } from '#base/locks.ts';
import { syncLock } from '../locks.ts';
import { type SyncResult, currentPeriod } from '../period.ts';
import { waitsForConsent } from './attach.ts';
import { registerSegmentedSync, scheduleDiscard, scheduleSegmentedSync } from './schedule.ts';
import { segmentedRecordings } from '../device/segmentedDatabase.ts';
import { syncSegmentedRecording } from './sync.ts';
import { RecordingWork } from '../work.ts';
import { abortError, abortableDelay, waitUnlessAborted } from '#base/abortable.ts';
import { withTimeout } from '#hosts/withTimeout.ts';
import { t } from '#i18n/texts.ts';
import { isHttpError, isNetworkFailure } from '#transport/failures/errors.ts';
import { MomentGoneError } from '../../recordedMoment.ts';
import { RecordingUploadRefusal } from '../../recording/retryable.ts';
import {
  SegmentedRecordingFinalizationPendingError,
  SegmentedRecordingUploadPendingError,
} from '../failures.ts';

/** One pass, unless another window is at it. */
async function runPass(localId: string): Promise<SyncResult> {
  const work = new RecordingWork(localId);
  const free = await ifFree(syncLock(localId), async () =>
    work.isCurrent() ? syncSegmentedRecording(work) : undefined,
  );
  if (free) return free.result;
  const manifest = await segmentedRecordings.getManifest(localId);
  if (!manifest || !work.isFor(manifest.ownerId)) return undefined;
  if (manifest.discardPending) scheduleDiscard(manifest);
  else scheduleSegmentedSync(manifest, 2000);
  return undefined;
}

/**
 * Sends a recording as far as it is there. Whoever asks while that goes on gets the next pass, which knows what has
 * been recorded meanwhile.
 */
export function runSegmentedRecordingSync(localId: string): Promise<SyncResult> {
  const { passes } = currentPeriod();
  const start = () => {
    const running = runPass(localId);
    const pass = { running };
    const end = () => {
      if (passes.get(localId) === pass) passes.delete(localId);
    };
    passes.set(localId, pass);
    running.then(end, end);
    return running;
  };
  const pass = passes.get(localId);
  if (!pass) return start();
  return (pass.next ??= pass.running.then(start, start));
}

registerSegmentedSync(runSegmentedRecordingSync);

/** The pass that goes on for the recording, if one does, and what it has achieved. */
export const currentPass = async (localId: string): Promise<void> => {
  await currentPeriod()
    .passes.get(localId)
    ?.running.catch(() => {});
};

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
      momentId = await waitUnlessAborted(pass, signal);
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
    if (manifest && (await waitsForConsent(new RecordingWork(localId), manifest)))
      throw new MomentGoneError(t('recordingRecovery.attachmentUnavailable'));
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
