import { abortableDelay, waitUnlessAborted } from '#base/abortable.ts';
import { isDiskFull } from '#base/isDiskFull.ts';
import { ifFree } from '#base/locks.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import { busyCopies, copyOf, publishNotices } from '../record/copiesAtHand.ts';
import { change, readCopyOf } from '../record/copiesOnDisk.ts';
import type { RecordingUploadRecoveryRecord } from '../record/copy.ts';
import { discardSegmentedRecording } from './discard.ts';
import { segmentedRecordings } from '../record/piecesDatabase.ts';
import { copyLock, syncLock } from '../record/locks.ts';
import { currentPeriod } from '../record/period.ts';
import { largestRetryRound, noRetry } from '../record/retries.ts';
import { registerDelivery, scheduleDelivery } from './schedule.ts';
import { sendPieces } from './sendPieces.ts';
import { RecordingWork } from './recordingWork.ts';
import { uploadFailureMessage } from '../service/failureMessage.ts';
import { mayPassLater } from '../service/retryable.ts';
import { copyAfterFailure, piecesAfterFailure } from './afterFailure.ts';
import { cutFile } from './cutFile.ts';
import { endPieces } from './endPieces.ts';
import { forgetRecording } from './forgetRecording.ts';
import { keepPiecesAsFile } from '../left/keepPiecesAsFile.ts';
import { type NextStep, nextStep, nextTime, type Rest, type UnsentRecording } from './nextStep.ts';
import { sendWhole } from './sendWhole.ts';

/** What has become of a recording for now. */
export interface Delivery {
  /** PROCESSING: the service has all of it, and puts it together. LATER: it goes on by itself. */
  outcome: 'SAVED' | 'PROCESSING' | 'LATER' | 'ASKS_USER';
  /** Absent where another window has brought it into its moment. */
  momentId?: number;
  /** What has kept it from going on. */
  failure?: unknown;
  /** When it goes on. Absent where that depends on somebody else, or on the network. */
  nextTime?: number;
}

async function read(work: RecordingWork): Promise<UnsentRecording> {
  const { localId } = work;
  const copy = await work.after(readCopyOf(localId));
  const pieces = await segmentedRecordings.getManifest(localId).catch((failure) => {
    // What the database keeps to itself this page has as one file.
    if (!copy) throw failure;
  });
  const isMine = pieces && work.isFor(pieces.ownerId);
  return { pieces: isMine ? pieces : undefined, copy, savedIn: currentPeriod().saved.get(localId) };
}

/** Sends the copy, unless a window of an earlier version is at it. */
async function sendCopy(
  work: RecordingWork,
  copy: RecordingUploadRecoveryRecord,
): Promise<boolean> {
  const { recoveryId } = copy;
  Object.assign(copy, { progress: copy.asset ? 1 : 0, lastError: undefined });
  busyCopies.add(recoveryId);
  publishNotices();
  try {
    const alone = await ifFree(copyLock(recoveryId), () => sendWhole(work, copy));
    return alone !== undefined;
  } finally {
    busyCopies.delete(recoveryId);
    publishNotices();
  }
}

/** Takes the step. Whether another one may follow at once. */
async function take(
  step: NextStep,
  work: RecordingWork,
  { pieces, copy }: UnsentRecording,
): Promise<boolean> {
  switch (step) {
    case 'DISCARD':
      await discardSegmentedRecording(work.localId);
      return false;
    case 'FORGET':
      await forgetRecording(work.localId);
      return true;
    case 'SEND_PIECES':
      return sendPieces(work, pieces!);
    case 'END_PIECES':
      await endPieces(work, pieces!);
      return true;
    case 'SEND_LONGER':
      await work.update({
        asset: undefined,
        attachedMomentId: undefined,
        directFallbackPending: true,
        phase: 'FAILED',
      });
      currentPeriod().saved.delete(work.localId);
      return true;
    case 'SEND_WHOLE':
      return sendCopy(work, copy!);
    case 'CUT':
      await cutFile(work, copy!, pieces);
      return true;
  }
}

async function noteFailure(
  step: NextStep,
  work: RecordingWork,
  { copy }: UnsentRecording,
  failure: unknown,
): Promise<void> {
  if (step === 'SEND_PIECES') {
    const pieces = await work.update((latest) => piecesAfterFailure(latest, failure));
    if (pieces.phase !== 'FAILED') return;
    if (!copy && isDiskFull(failure)) await keepPiecesAsFile(pieces);
    // The moment does not take it, or so long a file could only go the way that has just failed.
    else if (copy && (pieces.asset || nextStep({ pieces, copy }, Infinity, true) === 'CUT'))
      await change(copy, copyAfterFailure(copy, failure, navigator.onLine));
  } else if (step === 'END_PIECES' && !mayPassLater(failure))
    // What the service has of the pieces it forgets by itself.
    await work.update({ directFallbackPending: true, phase: 'FAILED' });
  else if (copy && step !== 'FORGET')
    await change(copy, copyAfterFailure(copy, failure, navigator.onLine));
}

/** What the user sees of a recording that rests. */
function shownState(
  { pieces, copy }: UnsentRecording,
  { outcome, failure, nextTime: nextTryAt }: Delivery,
): Partial<RecordingUploadRecoveryRecord> {
  if (outcome === 'PROCESSING') return { state: 'CLOUD_PROCESSING', lastError: undefined };
  if (outcome === 'ASKS_USER') {
    const lastError = failure ? uploadFailureMessage(failure) : copy!.lastError;
    return { state: 'ACTION_REQUIRED', lastError, nextTryAt: undefined };
  }
  const isInPieces = pieces && pieces.phase !== 'FAILED';
  if (!isInPieces || copy!.state === 'STANDBY') return {};
  // Without a next time it waits for the network.
  if (nextTryAt !== undefined && pieces.retryRound >= largestRetryRound)
    return { state: 'ACTION_REQUIRED', lastError: pieces.error, nextTryAt };
  const isMoving = pieces.multipartSource !== undefined && pieces.error === undefined;
  return { state: isMoving ? 'MULTIPART_UPLOADING' : 'WAITING_FOR_NETWORK', lastError: undefined };
}

async function rest(unsent: UnsentRecording, step: Rest, thrown?: unknown): Promise<Delivery> {
  const { pieces, copy, savedIn: momentId } = unsent;
  // An earlier delivery may have met it.
  const failure = thrown ?? (copy?.lastError === undefined ? undefined : new Error(copy.lastError));
  if (step === 'GONE') return { outcome: 'SAVED', momentId };
  const time = navigator.onLine ? nextTime(unsent, Date.now()) : undefined;
  if (momentId !== undefined) return { outcome: 'SAVED', momentId, nextTime: time };
  const isProcessing = pieces?.phase === 'FINALIZING';
  const delivery: Delivery =
    step === 'ASKS_USER'
      ? { outcome: step, failure }
      : { outcome: isProcessing ? 'PROCESSING' : 'LATER', failure, nextTime: time };
  if (copy) await change(copy, { progress: undefined, ...shownState(unsent, delivery) });
  return delivery;
}

/** A recording that never comes to rest would keep the device busy for ever. */
const mostSteps = 20;

async function takeSteps(work: RecordingWork): Promise<Delivery> {
  let failure: unknown;
  for (let taken = 0; taken < mostSteps; taken += 1) {
    const unsent = await work.after(read(work));
    const step = nextStep(unsent, Date.now(), navigator.onLine);
    if (step === 'GONE' || step === 'LATER' || step === 'ASKS_USER')
      return rest(unsent, step, failure);
    try {
      failure = undefined;
      if (!(await take(step, work, unsent))) break;
    } catch (thrown) {
      work.check();
      if (isAbortError(thrown)) throw thrown;
      failure = thrown;
      await noteFailure(step, work, unsent, thrown);
      if (step === 'FORGET') break;
    }
  }
  return rest(await work.after(read(work)), 'LATER', failure);
}

/** In milliseconds. A device that answers nothing may be busy for a while. */
const busyDevicePause = 30_000;

async function deliverAlone(localId: string): Promise<Delivery> {
  const work = new RecordingWork(localId);
  try {
    const alone = await ifFree(syncLock(localId), () => takeSteps(work));
    const delivery = alone?.result ?? (await lookElsewhere(work));
    if (delivery.nextTime !== undefined) scheduleDelivery(localId, delivery.nextTime);
    return delivery;
  } catch (failure) {
    if (work.isCurrent()) scheduleDelivery(localId, Date.now() + busyDevicePause);
    throw failure;
  }
}

/** Another window is at it. */
async function lookElsewhere(work: RecordingWork): Promise<Delivery> {
  const unsent = await work.after(read(work));
  const isGone = nextStep(unsent, Infinity, true) === 'GONE';
  return isGone
    ? { outcome: 'SAVED', momentId: unsent.savedIn }
    : { outcome: 'LATER', nextTime: nextTime(unsent, Date.now()) };
}

/**
 * Brings a recording as far as it can be brought now, and sets when to go on. Whoever asks while that goes on gets the
 * delivery after this one, which knows what has been recorded meanwhile.
 */
export function deliver(localId: string): Promise<Delivery> {
  const { deliveries } = currentPeriod();
  const start = () => {
    const running = deliverAlone(localId);
    const run = { running };
    const end = () => {
      if (deliveries.get(localId) === run) deliveries.delete(localId);
    };
    deliveries.set(localId, run);
    running.then(end, end);
    return running;
  };
  const run = deliveries.get(localId);
  if (!run) return start();
  return (run.next ??= run.running.then(start, start)) as Promise<Delivery>;
}

registerDelivery(deliver);

/** The same, however long it was to wait after the last failure. */
export async function deliverNow(localId: string): Promise<Delivery> {
  const copy = copyOf(localId);
  if (copy?.nextTryAt) await change(copy, { nextTryAt: 0, tries: 0 });
  // A database that does not answer leaves the file as one.
  await segmentedRecordings.updateManifest(localId, () => noRetry).catch(() => {});
  await segmentedRecordings
    .updateMultipartParts(localId, ({ nextRetryAt }) =>
      nextRetryAt === undefined ? undefined : { nextRetryAt: undefined },
    )
    .catch(() => {});
  return deliver(localId);
}

/** In milliseconds, in all, and for the next try. */
const patience = 180_000;
const longestPause = 20_000;

/** Waits until the recording is in its moment, or nobody can tell when. The sending goes on when the waiting ends. */
export async function untilDelivered(localId: string, signal?: AbortSignal): Promise<Delivery> {
  const deadline = Date.now() + patience;
  let delivery: Delivery = { outcome: 'LATER' };
  let next = deliverNow;
  while (Date.now() < deadline) {
    const pass = withSoftTimeout(next(localId), deadline - Date.now());
    delivery = (await waitUnlessAborted(pass, signal)) ?? delivery;
    const { outcome, nextTime: time = Date.now() + 2000 } = delivery;
    const pause = Math.max(0, time - Date.now());
    if (outcome === 'SAVED' || outcome === 'ASKS_USER' || pause > longestPause) break;
    await abortableDelay(pause, signal);
    next = deliver;
  }
  return delivery;
}
