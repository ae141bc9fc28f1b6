import { abortableDelay, waitUnlessAborted } from '#base/abortable.ts';
import { isDiskFull } from '#base/isDiskFull.ts';
import { createListeners } from '#base/listeners.ts';
import { ifFree } from '#base/locks.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { UserFacingError } from '#features/microphone/userFacingError.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import { keepInMemory, showProgress } from '../copies/copyCache.ts';
import { RecordingOwnerChangedError } from '../copies/failures.ts';
import { recordings } from '../copies/copyStore.ts';
import { syncLock } from '../copies/locks.ts';
import { currentPeriod } from '../copies/period.ts';
import { isBeingCaptured, type Copy } from '../copies/copy.ts';
import { asWhole, goesInPieces } from '../copies/uploadStrategy.ts';
import { uploadStatusOf } from '../copies/status.ts';
import { mayPassLater } from '../service/retryable.ts';
import { addToMoment } from './addToMoment.ts';
import { afterFailure } from './afterFailure.ts';
import { cutFile } from './cutFile.ts';
import { discardRecording } from './discard.ts';
import { endPieces } from './endPieces.ts';
import { forgetRecording } from './forgetRecording.ts';
import { keepPiecesAsFile } from './keepPiecesAsFile.ts';
import { type NextStep, nextStep, nextTime, type Rest } from './nextStep.ts';
import { RecordingWork } from './recordingWork.ts';
import { registerDelivery, scheduleDelivery } from './schedule.ts';
import { sendPieces } from './sendPieces.ts';
import { sendWhole } from './sendWhole.ts';

/** Result of an attempt to deliver a recording to its moment. */
export interface Delivery {
  /**
   * PROCESSING: the service has all of the sound, and is joining the pieces. LATER: the next attempt starts by itself.
   */
  outcome: 'SAVED' | 'PROCESSING' | 'LATER' | 'ASKS_USER';
  /** Undefined if another window has added the recording to its moment. */
  momentId?: number;
  /** Error that has stopped the delivery. */
  failure?: unknown;
  /** When the next attempt starts. Undefined if that depends on another page, or on the network. */
  nextTime?: number;
}

const delivered = createListeners<[localId: string, delivery: Delivery]>();

/**
 * Calls the listener after each attempt of this page to deliver a recording. Returns a function that removes the
 * listener.
 */
export const onDelivery = delivered.add;

async function read(work: RecordingWork): Promise<Copy | undefined> {
  const copy = await work.after(recordings.get(work.localId));
  return copy && work.isFor(copy.ownerId) ? copy : undefined;
}

async function sendFile(work: RecordingWork, copy: Copy): Promise<void> {
  const { localId } = copy;
  keepInMemory(localId, { isSendingFile: true });
  showProgress(localId, 0);
  try {
    await sendWhole(work, copy);
  } finally {
    keepInMemory(localId, { isSendingFile: undefined });
  }
}

/** Runs the step. Returns whether the next step may follow at once. */
async function take(step: NextStep, work: RecordingWork, copy: Copy): Promise<boolean> {
  switch (step) {
    case 'DISCARD':
      await discardRecording(work.localId);
      return false;
    case 'FORGET':
      await forgetRecording(copy);
      return true;
    case 'SEND_LONGER':
      await work.update({ asset: undefined, attachedMomentId: undefined, ...asWhole });
      return true;
    case 'ADD_TO_MOMENT':
      showProgress(work.localId, 1);
      await addToMoment(work, copy);
      return true;
    case 'SEND_PIECES':
      return sendPieces(work, copy);
    case 'END_PIECES':
      await endPieces(work, copy);
      return true;
    case 'SEND_WHOLE':
      await sendFile(work, copy);
      return true;
    case 'CUT':
      await cutFile(work, copy);
      return true;
  }
}

async function noteFailure(step: NextStep, work: RecordingWork, failure: unknown): Promise<void> {
  if (step === 'FORGET' || step === 'DISCARD') return;
  // The service will delete the uploaded pieces by itself, so go on with the whole file.
  if (step === 'END_PIECES' && !mayPassLater(failure)) return void (await work.update(asWhole));
  // If the whole file is being uploaded instead by now, the failure of the pieces doesn't matter.
  const isOver = (latest: Copy) => step === 'SEND_PIECES' && !goesInPieces(latest);
  const noted = await work.update((latest) =>
    isOver(latest) ? {} : afterFailure(latest, failure, navigator.onLine, work.isAnswered),
  );
  // On a full disk, go on with the whole file. A page that still records keeps uploading pieces.
  if (!isBeingCaptured(noted) && isDiskFull(failure)) await keepPiecesAsFile(noted);
}

function rest(localId: string, step: Rest, copy?: Copy, thrown?: unknown): Delivery {
  showProgress(localId);
  const momentId = copy?.attachedMomentId ?? currentPeriod().saved.get(localId);
  if (!copy) return { outcome: 'SAVED', momentId };
  const time = navigator.onLine ? nextTime(copy, Date.now()) : undefined;
  if (copy.attachedMomentId !== undefined) return { outcome: 'SAVED', momentId, nextTime: time };
  // If this delivery has thrown no error, report the error that an earlier delivery has stored.
  const isLeftToUser = ['question', 'failed'].includes(uploadStatusOf(copy));
  const known = isLeftToUser && copy.error ? new UserFacingError(copy.error) : undefined;
  const failure = thrown ?? known;
  if (step === 'ASKS_USER') return { outcome: step, failure };
  const isProcessing = copy.phase === 'FINALIZING';
  return { outcome: isProcessing ? 'PROCESSING' : 'LATER', failure, nextTime: time };
}

/** Limit for a recording whose steps would otherwise repeat for ever. */
const mostSteps = 20;

async function takeSteps(work: RecordingWork): Promise<Delivery> {
  const { localId } = work;
  let isUrgent = currentPeriod().urgent.delete(localId);
  let failure: unknown;
  for (let taken = 0; taken < mostSteps; taken += 1) {
    const copy = await read(work);
    const step = nextStep(copy, isUrgent ? Infinity : Date.now(), navigator.onLine);
    if (!copy || step === 'GONE' || step === 'LATER' || step === 'ASKS_USER')
      return rest(localId, step as Rest, copy, failure);
    try {
      failure = undefined;
      if (!(await take(step, work, copy))) break;
    } catch (thrown) {
      work.check();
      if (isAbortError(thrown)) throw thrown;
      // Another window has uploaded or deleted the recording, so read the copy again.
      if (thrown instanceof RecordingOwnerChangedError) continue;
      failure = thrown;
      isUrgent = false;
      await noteFailure(step, work, thrown);
      if (step === 'FORGET') break;
    }
  }
  return rest(localId, 'LATER', await read(work), failure);
}

/** If the database doesn't respond, the device may be busy for a while. */
const busyDevicePauseMs = 30_000;

async function deliverAlone(localId: string): Promise<Delivery> {
  const work = new RecordingWork(localId);
  try {
    const alone = await ifFree(syncLock(localId), () => takeSteps(work));
    const delivery = alone?.result ?? (await lookElsewhere(work));
    if (delivery.nextTime !== undefined) scheduleDelivery(localId, delivery.nextTime);
    delivered.tell(localId, delivery);
    return delivery;
  } catch (failure) {
    if (work.isCurrent()) scheduleDelivery(localId, Date.now() + busyDevicePauseMs);
    throw failure;
  }
}

/** Returns the state of a recording that another window is delivering. */
async function lookElsewhere(work: RecordingWork): Promise<Delivery> {
  const copy = await read(work);
  if (!copy) return { outcome: 'SAVED', momentId: currentPeriod().saved.get(work.localId) };
  return { outcome: 'LATER', nextTime: nextTime(copy, Date.now()) };
}

/**
 * Delivers a recording as far as possible now, and schedules the next attempt. During a running delivery, this returns
 * the result of the following one, because the running delivery may miss sound that was recorded after its start.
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

/** Delivers a recording at once, without the delay after its last failure. */
export function deliverNow(localId: string): Promise<Delivery> {
  currentPeriod().urgent.add(localId);
  return deliver(localId);
}

/** Timeout for all attempts together, and the longest delay that is worth waiting for. */
const patienceMs = 180_000;
const longestPauseMs = 20_000;

/**
 * Waits until the recording is in its moment, a timeout has passed, or the user has to act. The upload goes on in the
 * background.
 */
export async function untilDelivered(localId: string, signal?: AbortSignal): Promise<Delivery> {
  const deadline = Date.now() + patienceMs;
  let delivery: Delivery = { outcome: 'LATER' };
  let next = deliverNow;
  while (Date.now() < deadline) {
    const pass = withSoftTimeout(next(localId), deadline - Date.now());
    delivery = (await waitUnlessAborted(pass, signal)) ?? delivery;
    const { outcome, nextTime: time = Date.now() + 2000 } = delivery;
    const pause = Math.max(0, time - Date.now());
    if (outcome === 'SAVED' || outcome === 'ASKS_USER' || pause > longestPauseMs) break;
    await abortableDelay(pause, signal);
    next = deliver;
  }
  return delivery;
}
