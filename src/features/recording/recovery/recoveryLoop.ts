import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { conferenceContinuityRecordingIds } from '#features/continuity/opening/associations.ts';
import { continuityRecoveryEvent } from '#features/continuity/opening/notifyRecovery.ts';
import { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { isHttpError } from '#transport/failures/errors.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { recoverOrphanedContinuityMedia } from './orphanedMedia.ts';
import { observeHandedOffStop, type RecoveryWork, settleRecording } from './settleRecording.ts';
import { takeControl } from '#features/continuity/device/audioPages.ts';
import { statusOf } from '#features/continuity/lostRecording.ts';
import { retainedRecordings } from '#features/continuity/device/retained.ts';

const passIntervalMs = 10_000;
const mostAtOnce = 3;
const observeIntervalMs = 600_000;

type Task = (managed: ManagedRecording) => Promise<void>;

/** Returns the ids of recordings that belong to conferences, or undefined if the stored list is damaged. */
function readConferenceRecordings(userId: number): Set<string> | undefined {
  try {
    return conferenceContinuityRecordingIds(userId);
  } catch {
    return undefined;
  }
}

/**
 * Completes the user's interrupted recordings on this device, a few at a time. Returns a function that stops the loop.
 */
export function startRecordingContinuityRecovery(userId: number): () => void {
  const inWork = new Map<string, ManagedRecording>();
  const settledOrphans = new Set<string>();
  const observedAt = new Map<string, number>();
  let lastId = '';
  let stopped = false;

  const work: RecoveryWork = { userId, isStopped: () => stopped };

  const settle: Task = (managed) => settleRecording(managed, work);

  const observe: Task = (managed) => {
    observedAt.set(managed.id, performance.now());
    return observeHandedOffStop(managed, work);
  };

  const saveOrphan: Task = async (managed) => {
    if (await recoverOrphanedContinuityMedia(userId, managed, work.isStopped))
      settledOrphans.add(managed.id);
  };

  function taskFor({ id, kept }: ManagedRecording, ofConferences?: Set<string>): Task | undefined {
    // Save the sound even if the list of conference recordings is damaged, because no other code saves the sound.
    if (kept.recoveryOnly && !ofConferences?.has(id) && !settledOrphans.has(id)) return saveOrphan;
    const status = statusOf(kept);
    if (status === 'stopping') return settle;
    // The pages of the organizer end the recordings of conferences.
    const isPersonal = ofConferences !== undefined && !ofConferences.has(id);
    if (status === 'toEnd') return isPersonal ? settle : undefined;
    const unseenFor = performance.now() - (observedAt.get(id) ?? -Infinity);
    return status === 'leftToService' && unseenFor >= observeIntervalMs ? observe : undefined;
  }

  async function run(managed: ManagedRecording, task: Task): Promise<void> {
    inWork.set(managed.id, managed);
    try {
      // Another page, or the recorder of this page, may be using the recording.
      if ((await takeControl(managed)) && !stopped) await task(managed);
    } catch (failure) {
      // If only a request has failed, a later pass tries again.
      if (!stopped && !isHttpError(failure)) reportUnexpectedError(failure);
    } finally {
      inWork.delete(managed.id);
      managed.dispose();
    }
  }

  function pass(): void {
    if (stopped || !navigator.onLine) return;
    const ofConferences = readConferenceRecordings(userId);
    const recordings = retainedRecordings(userId, { withEnded: true });
    // Begin after the last recording that was handled, so that all of them have their turn.
    const next = recordings.findIndex(({ id }) => id === lastId) + 1;
    for (const managed of [...recordings.slice(next), ...recordings.slice(0, next)]) {
      const isFree = inWork.size < mostAtOnce && !inWork.has(managed.id);
      const task = isFree ? taskFor(managed, ofConferences) : undefined;
      if (task) {
        lastId = managed.id;
        void run(managed, task);
      } else managed.dispose();
    }
  }

  const timer = setInterval(pass, passIntervalMs);
  const listening = new AbortController();
  onFocusOrReconnect(pass, listening.signal);
  window.addEventListener(continuityRecoveryEvent, pass, listening);
  pass();
  return () => {
    stopped = true;
    clearInterval(timer);
    listening.abort();
    for (const managed of inWork.values()) managed.dispose();
  };
}
