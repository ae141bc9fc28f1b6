import { abortableDelay } from '#base/abortable.ts';
import { createSerialQueue } from '#base/createSerialQueue.ts';
import { storedKeys } from '#base/stored.ts';
import { managedRecordingApi } from '#features/continuity/api.ts';
import { finishCapture, hasPersistedAudio } from '#features/continuity/device/captureFrame.ts';
import type { KeptRecording } from '#features/continuity/device/keptRecording.ts';
import { readRecording, storedRecordings } from '#features/continuity/device/readRecordings.ts';
import { keptRecordingPrefix } from '#features/continuity/device/storedRecording.ts';
import {
  capturedUntilMs,
  endOf,
  hasAudioInService,
  hasEnded,
  isPausedByUser,
  lastCapturedAtMs,
  statusOf,
} from '#features/continuity/lostRecording.ts';
import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { conferenceContinuityRecordingIds } from '#features/continuity/opening/associations.ts';
import { notifyContinuityRecovery } from '#features/continuity/opening/notifyRecovery.ts';
import { restoreRecordings } from '#features/continuity/opening/restoreRecordings.ts';
import { receiveState } from '#features/continuity/snapshots.ts';
import { requestControl } from '#features/continuity/steps/controls.ts';
import { withRecording } from '#features/continuity/takeRecording.ts';
import { getNativeRecorderPlugin } from '#features/microphone/native/recorderPlugin.ts';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { announceLocalMoments } from '#features/upload/copies/localMarks.ts';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import type { GetRealtimeRecordingResponse } from '#schema/vorlane/recording/v1/service_pb.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';
import { isRetryableError } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';

/** A recording that was interrupted on this device, and that the service lets the user continue. */
export interface ResumableRecording {
  id: string;
  momentId?: number;
  title: string;
  /** In milliseconds since the epoch. */
  startedAt: number;
  /** When the page recorded its last sound, in milliseconds since the epoch. */
  leftAt: number;
  /**
   * When the phone's own recorder recorded its last sound. It may have recorded on without the page for hours. Undefined
   * in browsers.
   */
  phoneHeardAt?: number;
  paused: boolean;
  start: KeptRecording['start'];
}

const { ACTIVE, RESUMING, PAUSED, PAUSING } = RecordingState;
const resumable = [ACTIVE, RESUMING, PAUSED, PAUSING];

/** Returns what the user can continue, or undefined if the recording can't continue in this state. */
async function offerOf(
  managed: ManagedRecording,
  state: GetRealtimeRecordingResponse,
): Promise<ResumableRecording | undefined> {
  const snapshot = receiveState(managed, state);
  if (hasEnded(snapshot)) {
    await managed.discardIfPossible();
    return undefined;
  }
  if (managed.stopping || !resumable.includes(snapshot.state)) return undefined;
  // If neither this device nor the service has any sound of the recording, there is nothing to continue.
  const hasAudio = hasAudioInService(snapshot) || snapshot.audioSegment?.mediaStartMs;
  if (!hasAudio && !(await hasPersistedAudio(managed))) return undefined;
  const { start } = managed.kept;
  const { title, managedMomentOccurredAt } = start!;
  const heardAt = lastCapturedAtMs(managed.kept);
  const isOfPhone = getNativeRecorderPlugin() !== undefined;
  return {
    id: managed.id,
    momentId: managed.kept.momentId,
    title,
    startedAt: Date.parse(timestampToIso(managedMomentOccurredAt) ?? '') || managed.kept.startedAt,
    leftAt: isOfPhone ? managed.kept.startedAt + capturedUntilMs(managed) : heardAt,
    phoneHeardAt: isOfPhone ? heardAt : undefined,
    paused: isPausedByUser(managed.kept),
    start,
  };
}

/** Asks the service whether the recording can continue. Returns undefined if not, or if another page has it. */
async function checkWithService(
  userId: number,
  { id }: KeptRecording,
  signal: AbortSignal,
): Promise<ResumableRecording | undefined> {
  // Ask without the lock. Otherwise, "Record" in another window would fail until the service has answered.
  const state = await managedRecordingApi.getRealtimeRecording(id, {}, signal);
  return withRecording(userId, { id }, (managed) => offerOf(managed, state), signal);
}

/** Returns the recordings that the user might continue, newest first. Those of conferences continue on another page. */
function continuableRecordings(userId: number): KeptRecording[] {
  const ofConferences = conferenceContinuityRecordingIds(userId);
  return storedRecordings(userId)
    .filter(
      (each) =>
        !ofConferences.has(each.id) && !each.recoveryOnly && statusOf(each) === 'continuable',
    )
    .toSorted((one, other) => other.startedAt - one.startedAt);
}

/** Ends the current lookup. Only one lookup runs at a time. */
let lookup = new AbortController();

/** Returns the newest recording that the user can continue. Throws if the service didn't answer. */
async function findResumableRecording(userId: number): Promise<ResumableRecording | undefined> {
  let missingAnswer: unknown;
  lookup = new AbortController();
  const { signal } = lookup;
  try {
    await restoreRecordings(userId).catch(() => {});
    announceLocalMoments();
    if (isRecordingUnderWay(useRecorderStore.getState())) return undefined;
    for (const recording of continuableRecordings(userId)) {
      const found = await checkWithService(userId, recording, signal).catch((failure: unknown) => {
        if (isRetryableError(failure)) missingAnswer = failure;
      });
      if (!found) continue;
      writeRecorder({ interruptedMomentId: found.momentId });
      announceLocalMoments();
      return found;
    }
  } catch {
    // Recordings whose data can't be read are not offered.
  }
  if (missingAnswer) throw missingAnswer;
  return undefined;
}

const lookups = createSerialQueue();

const pageCloseMs = 1500;

/**
 * Returns the newest recording that the user can continue. Waits until earlier lookups have released their recordings.
 */
export async function lookupResumableRecording(
  userId: number,
): Promise<ResumableRecording | undefined> {
  const isSameSession = sessionGuard();
  const findInTurn = () =>
    lookups.inTurn(async () => (isSameSession() ? findResumableRecording(userId) : undefined));
  const found = await findInTurn();
  if (found || storedKeys(keptRecordingPrefix(userId)).length === 0) return found;
  // A page that was just closed may still hold its recording, so look a second time.
  await abortableDelay(pageCloseMs);
  return findInTurn();
}

/**
 * Ends the current lookup and releases its recordings, so that a new recording can begin without waiting for the
 * service.
 */
export function endResumableLookups(): Promise<void> {
  lookup.abort();
  return lookups.inTurn(async () => {});
}

/** Stops a recording whose page was lost. Returns true if the stop is at least stored. */
async function requestStop(managed: ManagedRecording): Promise<true> {
  // A phone may have recorded on without the page. Then the live audio is incomplete, and the service needs the file.
  await finishCapture(managed, getNativeRecorderPlugin() === undefined);
  try {
    await requestControl(managed, RecordingControlAction.STOP);
  } catch (failure) {
    // `stopping` is set if the request was stored. The recovery then sends it again.
    if (!managed.stopping) throw failure;
  }
  return true;
}

/** Ends a recording that was interrupted. Throws if another page uses it. */
export async function finishInterruptedRecording(
  userId: number,
  recordingId: string,
): Promise<void> {
  const recording = readRecording(userId, recordingId);
  try {
    if (!recording || endOf(recording)) return;
    const isDone = await withRecording(userId, recording, requestStop);
    // If the recording no longer exists, another page has finished it.
    if (!isDone && readRecording(userId, recordingId))
      throw new Error('Recording is owned by another page');
  } finally {
    notifyContinuityRecovery();
  }
}
