import {
  finishRealtimeCapture,
  managedRecording,
  rememberCaptureIntent,
  sendBeforePause,
  takeNewConnection,
} from '#features/realtime/transcription.ts';
import type { ManagedRecordingContinuity } from '#features/continuity/managedRecording.ts';
import { hasEnded } from '#features/continuity/managedRecording.ts';
import { isConflictError, RecordingControlWaitTimeout } from '#features/continuity/errors.ts';
import { recordingControlWaitMs } from '#features/continuity/limits.ts';
import { showError, showPauseReason } from '#features/recorder/changes.ts';
import { currentMediaEndMs } from '#features/recorder/currentTake.ts';
import { isPassingFailure, recorderErrorMessage } from '#features/recorder/recorderErrorMessage.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import {
  type RecordingControl,
  RecordingControlAction,
  RecordingPauseReason,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import {
  type RealtimeRecordingSnapshot,
  RecordingState,
} from '#schema/vorlane/recording/v1/state_pb.ts';
import { t } from '#i18n/texts.ts';
import { isRetryableError } from '#transport/failures/errors.ts';
import type { Take } from '../take/take.ts';
import { refreshSnapshot } from '#features/continuity/snapshots.ts';
import { requestControl, resume } from '#features/continuity/steps/controls.ts';
import { seal } from '#features/continuity/steps/seal.ts';
import { waitForSnapshot } from '#features/continuity/steps/waiting.ts';

const { ACTIVE, PAUSED, STOPPING } = RecordingState;

/** Asked after everything that an agreement has waited for: its user may have wanted something else since. */
export type IsWanted = () => boolean;

export function assertWanted(isWanted: IsWanted): void {
  if (!isWanted()) throw new DOMException('Recording control was superseded', 'AbortError');
}

/** Whether nobody has gone on with the paused recording, or ended it. */
export const isStillPaused = (take: Take, continuity?: ManagedRecordingContinuity): boolean =>
  take.isCurrent() &&
  take.phase === 'paused' &&
  managedRecording() === continuity &&
  !continuity?.stopping;

function assertGoesOn(snapshot: RealtimeRecordingSnapshot, isWanted: IsWanted): void {
  if (snapshot.state === STOPPING || hasEnded(snapshot))
    throw new Error('Recording resume was superseded by an ended recording');
  assertWanted(isWanted);
}

/** Where the recording stands at the service. Fails when it has ended there. */
async function readServiceState(
  continuity: ManagedRecordingContinuity,
  isWanted: IsWanted,
): Promise<'paused' | 'resuming' | 'recording'> {
  const snapshot = await refreshSnapshot(continuity);
  assertGoesOn(snapshot, isWanted);
  if (snapshot.state === PAUSED) return 'paused';
  return continuity.resuming ? 'resuming' : 'recording';
}

/** Pauses the recording at the service, which then holds all the audio before the pause. */
async function pauseAtService(
  continuity: ManagedRecordingContinuity,
  isWanted: IsWanted,
  known?: RecordingControl,
): Promise<void> {
  const pause = known ?? (await requestControl(continuity, RecordingControlAction.PAUSE));
  await continuity.queue.flush();
  await seal(continuity, pause);
  const isPaused = (snapshot: RealtimeRecordingSnapshot) => {
    assertGoesOn(snapshot, isWanted);
    return snapshot.state === PAUSED;
  };
  await waitForSnapshot(continuity, isPaused, recordingControlWaitMs, 'pause');
}

/** A service that does not answer in time is asked once more over a new connection. */
async function orOverNewConnection(agree: () => Promise<void>, isWanted: IsWanted): Promise<void> {
  try {
    await agree();
  } catch (failure) {
    const isLate = failure instanceof RecordingControlWaitTimeout && failure.stage !== undefined;
    if (!isLate || !isWanted() || !takeNewConnection()) throw failure;
    await agree();
  }
}

const hasAudience = (): boolean => useRecorderStore.getState().conferenceTarget !== undefined;

/** Those who run a conference are told what exactly has not been confirmed. */
export function controlErrorMessage(failure: unknown): string {
  const stage = failure instanceof RecordingControlWaitTimeout ? failure.stage : undefined;
  return stage && hasAudience()
    ? t(`conference.recordingControl.${stage}Timeout`)
    : recorderErrorMessage(failure);
}

async function settle(
  continuity: ManagedRecordingContinuity,
  isWanted: IsWanted,
  request?: RecordingControl,
): Promise<void> {
  let state = await readServiceState(continuity, isWanted);
  if (state === 'resuming') {
    await resume(continuity);
    state = await readServiceState(continuity, isWanted);
  }
  if (state !== 'paused') await pauseAtService(continuity, isWanted, request);
}

/** A service that has paused already refuses to do so, which is no failure. */
function acceptPaused({ snapshot }: ManagedRecordingContinuity, failure: unknown): undefined {
  if (!isConflictError(failure) || snapshot?.state !== PAUSED) throw failure;
}

/** The service may have had a reason of its own to pause. */
function showServiceReason({ snapshot }: ManagedRecordingContinuity): void {
  const reason = snapshot?.pauseReason;
  const isOwn = !reason || reason === RecordingPauseReason.USER;
  const isSilence = reason === RecordingPauseReason.SILENCE;
  if (!isOwn) showPauseReason(reason);
  showError(isSilence ? t('microphone.silencePaused') : undefined);
}

/** Who has read that this device stores nothing must not read that all is safe. */
const isDeviceFull = (): boolean => useRecorderStore.getState().pauseReason === 'storage';

/** What was heard before the pause is stored. A disk that was full then may have room now. */
export const soundStored = async ({ control }: Take): Promise<unknown> =>
  control.captureFlush?.catch(() => finishRealtimeCapture());

/** "again": the service could not hear of it now, and may soon. */
type Agreement = 'agreed' | 'again' | 'refused';

/** Agrees on a pause with the service, which then holds all the sound before it. */
export async function agreeOnPause(
  take: Take,
  continuity: ManagedRecordingContinuity,
  request: Promise<RecordingControl>,
): Promise<Agreement> {
  const isWanted = () => isStillPaused(take, continuity);
  try {
    const pause = request.catch((failure: unknown) => acceptPaused(continuity, failure));
    const [control] = await Promise.all([pause, soundStored(take)]);
    if (!isWanted()) return 'refused';
    await sendBeforePause(continuity);
    await orOverNewConnection(() => settle(continuity, isWanted, control), isWanted);
  } catch (failure) {
    if (!isWanted()) return 'refused';
    const isPassing = isPassingFailure(failure);
    // Its user can go on all the same, and the service hears of it later.
    const isHarmless = continuity.liveOnly && isPassing && !hasAudience();
    if (!isDeviceFull() && !isHarmless) showError(controlErrorMessage(failure));
    if (isPassing || isRetryableError(failure)) return 'again';
    if (continuity.kept.captureIntent === 'paused') rememberCaptureIntent();
    return 'refused';
  }
  if (!isWanted()) return 'refused';
  if (continuity.kept.captureIntent === 'paused') rememberCaptureIntent();
  if (!isDeviceFull()) showServiceReason(continuity);
  return 'agreed';
}

/** Agrees that the recording goes on: the service must hold all the sound before the pause, and then be ready for more. */
export const agreeOnResume = (
  continuity: ManagedRecordingContinuity,
  restart: () => Promise<void>,
  isWanted: IsWanted,
): Promise<void> =>
  orOverNewConnection(async () => {
    // Its user is speaking already: a pause that was agreed on is looked at again only if the service refuses.
    const isPaused = continuity.snapshot?.state === PAUSED;
    if (!isPaused && (await readServiceState(continuity, isWanted)) === 'recording')
      await pauseAtService(continuity, isWanted);
    await resume(continuity, restart, currentMediaEndMs);
  }, isWanted);

/** The recording could not go on here, and so it must not there. */
export async function takeBackResume(
  take: Take,
  continuity: ManagedRecordingContinuity,
): Promise<void> {
  const isWanted = () => isStillPaused(take, continuity);
  if (continuity.snapshot?.state === ACTIVE)
    await pauseAtService(continuity, isWanted).catch(() => {});
}
