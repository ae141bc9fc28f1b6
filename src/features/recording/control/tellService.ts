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
  takeNewConnection,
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

/*
 * While a recording is paused, the service is told here what its user wants, until it has heard of it. While it records,
 * live transcription does so when it comes back. Nothing here changes what the device does.
 */

type Wish = 'paused' | 'active';

const { PAUSING, PAUSED } = RecordingState;

/** Whether nobody has gone on with the paused recording, or ended it. */
export const isStillPaused = (take: Take, managed?: ManagedRecording): boolean =>
  take.isCurrent() &&
  take.phase === 'paused' &&
  managedRecording() === managed &&
  !managed?.stopping;

/** Whether the service, which has let a recording go on, takes in nothing any more. */
export const hasPausedAgain = ({ snapshot }: ManagedRecording): boolean =>
  snapshot?.state === PAUSING || snapshot?.state === PAUSED;

const isUntold = (take: Take, managed: ManagedRecording): boolean =>
  managed.kept.captureIntent !== undefined &&
  isStillPaused(take, managed) &&
  !hasEnded(managed.snapshot) &&
  !managed.signal.aborted;

/** What was heard before the pause is stored. A disk that was full then may have room now. */
export const soundStored = ({ control }: Take): Promise<unknown> | undefined =>
  (control.captureFlush = control.captureFlush?.catch(() => finishRealtimeCapture()));

/** The service has heard of the wish. Its user may have another one since, or record already. */
function noteTold(take: Take, managed: ManagedRecording, wish: Wish): void {
  if (!isUntold(take, managed) || managed.kept.captureIntent !== wish) return;
  rememberCaptureIntent();
  if (wish === 'active') take.control.answer?.();
  else showServiceReason(managed);
}

/** A service that has paused already refuses to do so, which is no failure. */
function acceptPaused({ snapshot }: ManagedRecording, failure: unknown): undefined {
  if (!isConflictError(failure) || snapshot?.state !== PAUSED) throw failure;
}

/** The service gets all that was heard before the pause. */
async function closeStretch(take: Take, managed: ManagedRecording): Promise<void> {
  const request = requestControl(managed, RecordingControlAction.PAUSE);
  const [pause] = await Promise.all([
    request.catch((failure: unknown) => acceptPaused(managed, failure)),
    soundStored(take),
  ]);
  if (!pause || !isUntold(take, managed)) return;
  await sendBeforePause(managed);
  await seal(managed, pause);
  const isOver = (snapshot: RealtimeRecordingSnapshot) =>
    snapshot.state === PAUSED || managed.stopping || hasEnded(snapshot);
  await waitForSnapshot(managed, isOver, recordingControlWaitMs, 'pause');
}

async function openStretch(take: Take, managed: ManagedRecording): Promise<void> {
  await requestResume(managed, currentMediaEndMs);
  noteTold(take, managed, 'active');
  // It can be paused again only then.
  const isOpen = () => !managed.resuming || !isUntold(take, managed);
  if (!isOpen()) await waitForSnapshot(managed, isOpen, recordingControlWaitMs, 'resume');
}

/** One step towards the wish. */
async function approach(take: Take, managed: ManagedRecording): Promise<void> {
  // What has got no answer may have been carried out.
  if (managed.pendingControl || managed.resuming) await refreshSnapshot(managed);
  const isPausedThere = managed.snapshot?.state === PAUSED;
  const isToResume = isPausedThere && managed.kept.captureIntent === 'active';
  // A RESUME that is on its way comes first: it could arrive after the pause.
  if (managed.resuming || isToResume) await openStretch(take, managed);
  else if (isPausedThere) noteTold(take, managed, 'paused');
  else await closeStretch(take, managed);
}

function noteFailure(take: Take, managed: ManagedRecording, failure: unknown): void {
  const { control } = take;
  const { kept, liveOnly, pendingControl } = managed;
  // A recording that was deleted elsewhere goes on here alone.
  const isHarmless =
    isPassingFailure(failure) || isConflictError(failure) || isNotFoundError(failure);
  const isRefused = isRefusal(failure) && !isConflictError(failure);
  // It would be refused once more.
  if (isRefused && pendingControl) dropPendingControl(managed, pendingControl);
  if (kept.captureIntent === 'active') {
    if (!isHarmless) control.answer?.(failure);
    else if (liveOnly) control.answer?.();
    return;
  }
  // Its user can go on all the same, and the service hears of it later.
  showControlFailure(take, failure, { isHarmless: isHarmless && liveOnly });
  if (isRefused) rememberCaptureIntent();
}

function forgetFailures(take: Take): void {
  take.control.failures = 0;
  endControlFailure(take);
}

const agree = singleFlight(
  async (take: Take, managed: ManagedRecording): Promise<void> => {
    const { control } = take;
    const { kept } = managed;
    while (isUntold(take, managed)) {
      const wish = kept.captureIntent;
      try {
        await approach(take, managed);
        forgetFailures(take);
        // The device has not waited, and the service answers again.
        if (take.phase === 'recording') retryRealtimeTranscription();
      } catch (failure) {
        // What was wanted since is tried at once.
        if (!isUntold(take, managed) || kept.captureIntent !== wish) continue;
        if (failure instanceof RecordingControlWaitTimeout && failure.stage) takeNewConnection();
        noteFailure(take, managed, failure);
        writeRecorder({ pausing: false });
        if (isUntold(take, managed)) await untilNextTry(take);
      }
    }
    control.answer?.();
    if (take.isCurrent()) writeRecorder({ pausing: false });
  },
  (take) => take,
);

/** What the user of the paused recording wants by now reaches the service as soon as that can be. */
export function tellService(take: Take, wish: Wish): void {
  const managed = managedRecording();
  if (!managed) return;
  rememberCaptureIntent(wish);
  forgetFailures(take);
  const { control } = take;
  control.wake?.();
  if (wish === 'paused') control.answer?.();
  writeRecorder({ pausing: wish === 'paused' });
  const tell = async () => {
    await agree(take, managed);
    // That flight may just have been ending.
    if (isUntold(take, managed)) await agree(take, managed);
  };
  void tell();
}

/**
 * In milliseconds. Whoever goes on is already speaking: only a service that needs every frame is worth a longer wait, and
 * only while it gets them.
 */
const patience = { live: 1000, everyFrame: 10_000 };

/** Waits until the service has let the recording go on, but not for long. Fails where it refuses. */
export async function tellInTime(take: Take, managed: ManagedRecording): Promise<void> {
  const { control } = take;
  const answer = new Promise<void>((resolve, reject) => {
    control.answer = (refusal) => (refusal ? reject(refusal) : resolve());
  });
  tellService(take, 'active');
  const isCutOff = useRecorderStore.getState().transcribeStatus === 'degraded';
  const ms = managed.liveOnly || isCutOff ? patience.live : patience.everyFrame;
  await withSoftTimeout(answer, ms).finally(() => (control.answer = undefined));
}
