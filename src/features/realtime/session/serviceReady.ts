import { RecordingControlWaitTimeout } from '#features/continuity/errors.ts';
import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import {
  ConferenceRecordingContinuityError,
  PersonalRecordingContinuityError,
} from '#features/continuity/opening/failures.ts';
import { reattachManagedRecording } from '#features/continuity/opening/reattach.ts';
import { skipToLive } from '#features/continuity/steps/skipToLive.ts';
import { waitForSnapshot } from '#features/continuity/steps/waiting.ts';
import { UserFacingError } from '#features/microphone/userFacingError.ts';
import { showResumeStage } from '#features/recorderState/changes.ts';
import { isPaused } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { wakeAudioPacer } from '../audio/pacing.ts';
import { rememberCaptureIntent } from '../channel/captureIntent.ts';
import { channel } from '../channel/channel.ts';
import { connectRealtime } from '../channel/connect.ts';
import { startFailure } from '../channel/transcriptionLoss.ts';

interface ReadyPlan {
  /** Whether an earlier recording is continued. */
  isRestored: boolean;
  conferenceTarget?: ConferenceRecordingTarget;
  /** Throws if the start was cancelled. */
  assertGoesOn(): void;
}

/** Continues an earlier recording, even if it was paused, because the user has pressed "Record". */
async function reattach(
  managed: ManagedRecording,
  { conferenceTarget, assertGoesOn }: ReadyPlan,
): Promise<void> {
  const assertActive = () => {
    assertGoesOn();
    // A continued recording doesn't wait long for the service, so the user may have paused the recording already.
    if (isPaused(useRecorderStore.getState()) || channel.slowRecovery)
      throw new Error('The recording was paused, or continues without live transcription');
  };
  channel.isRecovering = true;
  try {
    await waitForSnapshot(managed, () => {
      assertActive();
      return channel.connection.isStarted;
    });
    // This attempt briefly pauses the recording at the service. Store that the user didn't want this pause, in case the
    // attempt fails.
    rememberCaptureIntent('active');
    await reattachManagedRecording(managed, {
      failure: (code) =>
        conferenceTarget
          ? new ConferenceRecordingContinuityError(code)
          : new PersonalRecordingContinuityError(code),
      onStage(stage) {
        if (useRecorderStore.getState().phase === 'starting') showResumeStage(stage);
      },
      assertActive,
    });
    if (managed.liveOnly && managed.liveEdgeRequired) await skipToLive(managed);
  } finally {
    channel.isRecovering = false;
    wakeAudioPacer();
  }
}

/** Replaces a timeout with a message that names the likely cause. */
function explainWait(failure: unknown): never {
  throw failure instanceof RecordingControlWaitTimeout
    ? new UserFacingError(t(startFailure()))
    : failure;
}

/**
 * Waits until the service accepts live audio. A new recording begins only then. Returns at once if the service doesn't
 * manage the recording.
 */
export async function untilServiceReady(plan: ReadyPlan): Promise<void> {
  const { managed } = channel;
  if (!managed) return;
  showResumeStage(plan.isRestored ? 'attaching' : 'preparing');
  void connectRealtime();
  const ready = plan.isRestored
    ? reattach(managed, plan)
    : waitForSnapshot(managed, () => managed.captureReady);
  await ready.catch(explainWait);
  showResumeStage();
}
