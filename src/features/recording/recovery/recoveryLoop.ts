import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import type { KeptRecording } from '#features/continuity/device/keptRecording.ts';
import { storedRecordings } from '#features/continuity/device/readRecordings.ts';
import { statusOf } from '#features/continuity/lostRecording.ts';
import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { conferenceContinuityRecordingIds } from '#features/continuity/opening/associations.ts';
import { continuityRecoveryEvent } from '#features/continuity/opening/notifyRecovery.ts';
import { withRecording } from '#features/continuity/takeRecording.ts';
import { isHttpError } from '#transport/failures/errors.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { finishLostRecording, type RecoveryWork } from './finishLostRecording.ts';
import { recoverOrphanedContinuityMedia } from './orphanedMedia.ts';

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
  const runningIds = new Set<string>();
  const savedOrphans = new Set<string>();
  const observedAt = new Map<string, number>();
  let lastId = '';
  const end = new AbortController();

  const work: RecoveryWork = { userId, isStopped: () => end.signal.aborted };

  const finish: Task = (managed) => finishLostRecording(managed, work);

  /** Tries again to end a recording that was left to the service. */
  const observe: Task = (managed) => {
    observedAt.set(managed.id, performance.now());
    return finish(managed);
  };

  /** Saves the sound of an archived recording, which is never continued. */
  const saveOrphan: Task = async (managed) => {
    if (await recoverOrphanedContinuityMedia(userId, managed, work.isStopped))
      savedOrphans.add(managed.id);
  };

  function taskFor(recording: KeptRecording, ofConferences?: Set<string>): Task | undefined {
    const { id, recoveryOnly } = recording;
    // Save the sound even if the list of conference recordings is damaged, because no other code saves the sound.
    if (recoveryOnly && !ofConferences?.has(id) && !savedOrphans.has(id)) return saveOrphan;
    const status = statusOf(recording);
    if (status === 'stopping') return finish;
    // The pages of the organizer end the recordings of conferences.
    const isPersonal = ofConferences !== undefined && !ofConferences.has(id);
    if (status === 'toEnd') return isPersonal ? finish : undefined;
    const unseenFor = performance.now() - (observedAt.get(id) ?? -Infinity);
    return status === 'leftToService' && unseenFor >= observeIntervalMs ? observe : undefined;
  }

  async function run(recording: KeptRecording, task: Task): Promise<void> {
    runningIds.add(recording.id);
    try {
      // Does nothing while another page, or the recorder of this page, has the recording.
      await withRecording(userId, recording, task, end.signal);
    } catch (failure) {
      // If only a request has failed, a later pass tries again.
      if (!end.signal.aborted && !isHttpError(failure)) reportUnexpectedError(failure);
    } finally {
      runningIds.delete(recording.id);
    }
  }

  function startNextTasks(): void {
    if (!navigator.onLine) return;
    const ofConferences = readConferenceRecordings(userId);
    const recordings = storedRecordings(userId);
    // Begin after the last recording that was handled, so that all of them have their turn.
    const next = recordings.findIndex(({ id }) => id === lastId) + 1;
    for (const recording of [...recordings.slice(next), ...recordings.slice(0, next)]) {
      if (runningIds.size >= mostAtOnce) return;
      const task = runningIds.has(recording.id) ? undefined : taskFor(recording, ofConferences);
      if (!task) continue;
      lastId = recording.id;
      void run(recording, task);
    }
  }

  const timer = setInterval(startNextTasks, passIntervalMs);
  onFocusOrReconnect(startNextTasks, end.signal);
  window.addEventListener(continuityRecoveryEvent, startNextTasks, end);
  startNextTasks();
  return () => {
    clearInterval(timer);
    end.abort();
  };
}
