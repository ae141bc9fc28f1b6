import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { conferenceContinuityRecordingIds } from '#features/continuity/opening/associations.ts';
import { continuityRecoveryEvent } from '#features/continuity/opening/notifyRecovery.ts';
import { ManagedRecordingContinuity } from '#features/continuity/managedRecording.ts';
import { isHttpError } from '#transport/failures/errors.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { recoverOrphanedContinuityMedia } from './orphanedMedia.ts';
import { observeHandedOffStop, type RecoveryWork, settleRecording } from './settleRecording.ts';
import { takeControl } from '#features/continuity/device/audioPages.ts';
import {
  isLeftToService,
  mayEndWithoutUser,
  shouldEndAfterPageLoss,
} from '#features/continuity/afterPageLoss.ts';
import { retainedRecordings } from '#features/continuity/device/retained.ts';

const passEvery = 10_000;
const mostAtOnce = 3;
const observeEvery = 600_000;

type Task = (recording: ManagedRecordingContinuity) => Promise<void>;

/** Nothing when one of them cannot be read: then any recording may belong to a conference. */
function readConferenceRecordings(userId: number): Set<string> | undefined {
  try {
    return conferenceContinuityRecordingIds(userId);
  } catch {
    return undefined;
  }
}

/** Settles the recordings that this device still holds for the user, a few at a time. Returns what stops it. */
export function startRecordingContinuityRecovery(userId: number): () => void {
  const inWork = new Map<string, ManagedRecordingContinuity>();
  const settledOrphans = new Set<string>();
  const observedAt = new Map<string, number>();
  let lastId = '';
  let stopped = false;

  const work: RecoveryWork = { userId, isStopped: () => stopped };

  const settle: Task = (recording) => settleRecording(recording, work);

  const observe: Task = (recording) => {
    observedAt.set(recording.id, performance.now());
    return observeHandedOffStop(recording, work);
  };

  const saveOrphan: Task = async (recording) => {
    if (await recoverOrphanedContinuityMedia(userId, recording, work.isStopped))
      settledOrphans.add(recording.id);
  };

  function taskFor(
    recording: ManagedRecordingContinuity,
    ofConferences?: Set<string>,
  ): Task | undefined {
    const { id } = recording;
    const mayBeOfConference = ofConferences?.has(id) ?? true;
    if (shouldEndAfterPageLoss(recording) && mayBeOfConference) return undefined;
    // Sound that nothing else takes care of is saved even when nobody can tell where it belongs.
    if (recording.kept.recoveryOnly && !ofConferences?.has(id) && !settledOrphans.has(id))
      return saveOrphan;
    const unseenFor = performance.now() - (observedAt.get(id) ?? -Infinity);
    if (isLeftToService(recording) && unseenFor >= observeEvery) return observe;
    return mayEndWithoutUser(recording) ? settle : undefined;
  }

  async function run(recording: ManagedRecordingContinuity, task: Task): Promise<void> {
    inWork.set(recording.id, recording);
    try {
      // Another page, or the recorder of this one, may have it.
      if ((await takeControl(recording)) && !stopped) await task(recording);
    } catch (failure) {
      // What the service could not do now has its turn again.
      if (!stopped && !isHttpError(failure)) reportUnexpectedError(failure);
    } finally {
      inWork.delete(recording.id);
      recording.dispose();
    }
  }

  function pass(): void {
    if (stopped || !navigator.onLine) return;
    const ofConferences = readConferenceRecordings(userId);
    const recordings = retainedRecordings(userId, { withEnded: true });
    // Those after the last one come first, so that all have their turn.
    const next = recordings.findIndex(({ id }) => id === lastId) + 1;
    for (const recording of [...recordings.slice(next), ...recordings.slice(0, next)]) {
      const isFree = inWork.size < mostAtOnce && !inWork.has(recording.id);
      const task = isFree ? taskFor(recording, ofConferences) : undefined;
      if (task) {
        lastId = recording.id;
        void run(recording, task);
      } else recording.dispose();
    }
  }

  const timer = setInterval(pass, passEvery);
  const listening = new AbortController();
  onFocusOrReconnect(pass, listening.signal);
  window.addEventListener(continuityRecoveryEvent, pass, listening);
  pass();
  return () => {
    stopped = true;
    clearInterval(timer);
    listening.abort();
    for (const recording of inWork.values()) recording.dispose();
  };
}
