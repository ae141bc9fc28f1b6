import { singleFlight } from '#base/singleFlight.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { isConflictError, RecordingControlWaitTimeout } from '#features/continuity/errors.ts';
import { recordingControlWaitMs } from '#features/continuity/limits.ts';
import { hasEnded, type ManagedRecording } from '#features/continuity/managedRecording.ts';
import { refreshSnapshot } from '#features/continuity/snapshots.ts';
import {
  dropPendingControl,
  requestControl,
  requestResume,
} from '#features/continuity/steps/controls.ts';
import { seal } from '#features/continuity/steps/seal.ts';
import { waitForSnapshot } from '#features/continuity/steps/waiting.ts';
import { finishRealtimeCapture } from '#features/realtime/audio/realtimeCapture.ts';
import {
  managedRecording,
  retryRealtimeTranscription,
  replaceConnection,
} from '#features/realtime/transcription.ts';
import { rememberCaptureIntent } from '#features/realtime/channel/captureIntent.ts';
import { sendBeforePause } from '#features/realtime/audio/drain.ts';
import { currentMediaEndMs } from '#features/recorderState/currentTake.ts';
import { isPassingFailure } from '#features/recorderState/recorderErrorMessage.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import {
  type RealtimeRecordingSnapshot,
  RecordingState,
} from '#schema/vorlane/recording/v1/state_pb.ts';
import { isNotFoundError, isRefusal } from '#transport/failures/errors.ts';
import type { Take } from '../take/take.ts';
import { endControlFailure, showControlFailure, showServiceReason } from './controlMessages.ts';
import { untilNextTry } from './untilNextTry.ts';

/* Reports to the service whether the user wants a paused recording to stay paused or to continue, and retries until the
   service has confirmed this. */

type CaptureIntent = 'paused' | 'active';

const { PAUSING, PAUSED } = RecordingState;

/** Whether the recording is still paused: it has neither continued nor ended. */
export const isStillPaused = (take: Take, managed?: ManagedRecording): boolean =>
  take.isCurrent() &&
  take.phase === 'paused' &&
  managedRecording() === managed &&
  !managed?.stopping;

/** Whether the service has paused the recording. */
export const hasPausedAgain = ({ snapshot }: ManagedRecording): boolean =>
  snapshot?.state === PAUSING || snapshot?.state === PAUSED;

const isUnconfirmed = (take: Take, managed: ManagedRecording): boolean =>
  managed.kept.captureIntent !== undefined &&
  isStillPaused(take, managed) &&
  !hasEnded(managed.snapshot) &&
  !managed.signal.aborted;

/**
 * Waits until the sound from before the pause is stored. If that has failed, tries again, because a full disk may have
 * room now.
 */
export const untilSoundStored = ({ control }: Take): Promise<unknown> | undefined =>
  (control.captureFlush = control.captureFlush?.catch(() => finishRealtimeCapture()));

/**
 * Notes that the service has confirmed the pause or the end of the pause. Does nothing if the user has changed their mind, or the
 * recording already runs.
 */
function noteConfirmed(take: Take, managed: ManagedRecording, intent: CaptureIntent): void {
  if (!isUnconfirmed(take, managed) || managed.kept.captureIntent !== intent) return;
  rememberCaptureIntent();
  if (intent === 'active') take.control.answer?.();
  else showServiceReason(managed);
}

/** Ignores the refusal of a pause if the service has paused the recording already. Rethrows any other failure. */
function acceptPaused({ snapshot }: ManagedRecording, failure: unknown): undefined {
  if (!isConflictError(failure) || snapshot?.state !== PAUSED) throw failure;
}

/** Pauses the recording at the service, and sends it all sound from before the pause. */
async function pauseAtService(take: Take, managed: ManagedRecording): Promise<void> {
  const request = requestControl(managed, RecordingControlAction.PAUSE);
  const [pause] = await Promise.all([
    request.catch((failure: unknown) => acceptPaused(managed, failure)),
    untilSoundStored(take),
  ]);
  if (!pause || !isUnconfirmed(take, managed)) return;
  await sendBeforePause(managed);
  await seal(managed, pause);
  const isOver = (snapshot: RealtimeRecordingSnapshot) =>
    snapshot.state === PAUSED || managed.stopping || hasEnded(snapshot);
  await waitForSnapshot(managed, isOver, recordingControlWaitMs, 'pause');
}

async function resumeAtService(take: Take, managed: ManagedRecording): Promise<void> {
  await requestResume(managed, currentMediaEndMs);
  noteConfirmed(take, managed, 'active');
  // The service accepts the next pause only after the recording has resumed.
  const isOpen = () => !managed.resuming || !isUnconfirmed(take, managed);
  if (!isOpen()) await waitForSnapshot(managed, isOpen, recordingControlWaitMs, 'resume');
}

/** Sends the next request that brings the service closer to what the user wants. */
async function sendNextRequest(take: Take, managed: ManagedRecording): Promise<void> {
  // A request without a response may have been carried out, so read the current state first.
  if (managed.pendingControl || managed.resuming) await refreshSnapshot(managed);
  const isPausedThere = managed.snapshot?.state === PAUSED;
  const isToResume = isPausedThere && managed.kept.captureIntent === 'active';
  // Complete a pending RESUME first, because it could arrive after the pause.
  if (managed.resuming || isToResume) await resumeAtService(take, managed);
  else if (isPausedThere) noteConfirmed(take, managed, 'paused');
  else await pauseAtService(take, managed);
}

function noteFailure(take: Take, managed: ManagedRecording, failure: unknown): void {
  const { control } = take;
  const { kept, liveOnly, pendingControl } = managed;
  // If the moment of the recording was deleted elsewhere, the recording continues on this device alone.
  const isHarmless =
    isPassingFailure(failure) || isConflictError(failure) || isNotFoundError(failure);
  const isRefused = isRefusal(failure) && !isConflictError(failure);
  // The service would refuse the same request again, so drop it.
  if (isRefused && pendingControl) dropPendingControl(managed, pendingControl);
  if (kept.captureIntent === 'active') {
    if (!isHarmless) control.answer?.(failure);
    else if (liveOnly) control.answer?.();
    return;
  }
  // The user can continue the recording nevertheless, and the service is informed later.
  showControlFailure(take, failure, { isHarmless: isHarmless && liveOnly });
  if (isRefused) rememberCaptureIntent();
}

function forgetFailures(take: Take): void {
  take.control.failures = 0;
  endControlFailure(take);
}

const reportUntilConfirmed = singleFlight(
  async (take: Take, managed: ManagedRecording): Promise<void> => {
    const { control } = take;
    const { kept } = managed;
    while (isUnconfirmed(take, managed)) {
      const intent = kept.captureIntent;
      try {
        await sendNextRequest(take, managed);
        forgetFailures(take);
        // The recording has continued without waiting for the service. Now that the service responds, start live
        // transcription again.
        if (take.phase === 'recording') retryRealtimeTranscription();
      } catch (failure) {
        // If the user has changed their mind during the request, try again at once.
        if (!isUnconfirmed(take, managed) || kept.captureIntent !== intent) continue;
        if (failure instanceof RecordingControlWaitTimeout && failure.stage) replaceConnection();
        noteFailure(take, managed, failure);
        writeRecorder({ pausing: false });
        if (isUnconfirmed(take, managed)) await untilNextTry(take);
      }
    }
    control.answer?.();
    if (take.isCurrent()) writeRecorder({ pausing: false });
  },
  (take) => take,
);

/**
 * Stores whether the user wants the recording paused or running, and reports this to the service as soon as possible.
 */
export function reportCaptureIntent(take: Take, intent: CaptureIntent): void {
  const managed = managedRecording();
  if (!managed) return;
  rememberCaptureIntent(intent);
  forgetFailures(take);
  const { control } = take;
  control.wake?.();
  if (intent === 'paused') control.answer?.();
  writeRecorder({ pausing: intent === 'paused' });
  const report = async () => {
    await reportUntilConfirmed(take, managed);
    // The first call may have joined an earlier one that was just ending, so check again.
    if (isUnconfirmed(take, managed)) await reportUntilConfirmed(take, managed);
  };
  void report();
}

/**
 * How long a recording waits for the service before it continues, in milliseconds. The wait is longer if the service
 * needs every frame.
 */
const patience = { live: 1000, everyFrame: 10_000 };

/** Waits until the service lets the recording continue, or until a timeout. Throws if the service refuses. */
export async function untilServiceResumes(take: Take, managed: ManagedRecording): Promise<void> {
  const { control } = take;
  const answer = new Promise<void>((resolve, reject) => {
    control.answer = (refusal) => (refusal ? reject(refusal) : resolve());
  });
  reportCaptureIntent(take, 'active');
  const isCutOff = useRecorderStore.getState().transcribeStatus === 'degraded';
  const ms = managed.liveOnly || isCutOff ? patience.live : patience.everyFrame;
  await withSoftTimeout(answer, ms).finally(() => (control.answer = undefined));
}
