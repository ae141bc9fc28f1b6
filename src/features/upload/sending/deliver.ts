import { abortableDelay, waitUnlessAborted } from '#base/abortable.ts';
import { createListeners } from '#base/listeners.ts';
import { ifFree } from '#base/locks.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { syncLock } from '../copies/locks.ts';
import { periodState } from '../copies/period.ts';
import { savedMomentIdOf } from './addToMoment.ts';
import { nextTime } from './nextStep.ts';
import { RecordingWork } from './recordingWork.ts';
import { registerDelivery, runningDeliveries, scheduleDelivery } from './schedule.ts';
import { type Delivery, readCopy, runSteps } from './uploadSteps.ts';

const delivered = createListeners<[localId: string, delivery: Delivery]>();

/**
 * Calls the listener after each attempt of this page to deliver a recording. Returns a function that removes the
 * listener.
 */
export const onDelivery = delivered.add;

/** If the database doesn't respond, the device may be busy for a while. */
const busyDevicePauseMs = 30_000;

/** Recordings whose next delivery starts without the delay after a failure. */
const urgentIds = periodState(() => new Set<string>());

async function deliverAlone(localId: string): Promise<Delivery> {
  const work = new RecordingWork(localId);
  // If another window has the lock, the recording stays in `urgentIds`. Otherwise, the next attempt after "Retry" would
  // wait for the delay after the last failure.
  const run = () => runSteps(work, urgentIds().delete(localId));
  try {
    const alone = await ifFree(syncLock(localId), run);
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
  const copy = await readCopy(work);
  if (!copy) return { outcome: 'SAVED', momentId: savedMomentIdOf(work.localId) };
  return { outcome: 'LATER', nextTime: nextTime(copy, Date.now()) };
}

/**
 * Delivers a recording as far as possible now, and schedules the next attempt. During a running delivery, this returns
 * the result of the following one, because the running delivery may miss sound that was recorded after its start.
 */
export function deliver(localId: string): Promise<Delivery> {
  const deliveries = runningDeliveries();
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

// The timers in `schedule.ts` call this function.
registerDelivery(deliver);

/** Delivers a recording at once, without the delay after its last failure. */
export function deliverNow(localId: string): Promise<Delivery> {
  urgentIds().add(localId);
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
