import { UserFacingError } from '#features/microphone/userFacingError.ts';
import { t } from '#i18n/texts.ts';
import { showResumeStage } from '#features/recorderState/changes.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { wakeAudioPacer } from '../audio/pacing.ts';
import { rememberCaptureIntent } from '../channel/captureIntent.ts';
import { channel } from '../channel/channel.ts';
import { connectRealtime } from '../channel/connect.ts';
import { startFailure } from '../channel/transcriptionLoss.ts';
import { RecordingControlWaitTimeout } from '#features/continuity/errors.ts';
import {
  ConferenceRecordingContinuityError,
  PersonalRecordingContinuityError,
} from '#features/continuity/opening/failures.ts';
import { reattachManagedRecording } from '#features/continuity/opening/reattach.ts';
import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { waitForSnapshot } from '#features/continuity/steps/waiting.ts';
import { skipToLive } from '#features/continuity/steps/skipToLive.ts';

interface ReadyPlan {
  /** An earlier recording goes on. */
  isRestored: boolean;
  conferenceTarget?: ConferenceRecordingTarget;
  /** Fails once the start is not to go on any more. */
  assertGoesOn(): void;
}

/** Takes up an earlier recording. Whoever presses "Record" wants it to go on, also where it had paused. */
async function reattach(
  managed: ManagedRecording,
  { conferenceTarget, assertGoesOn }: ReadyPlan,
): Promise<void> {
  channel.isRecovering = true;
  try {
    await waitForSnapshot(managed, () => channel.connection.isStarted);
    // Should this attempt fail, the next one finds a pause that no user has made.
    rememberCaptureIntent('active');
    await reattachManagedRecording(managed, {
      failure: (code) =>
        conferenceTarget
          ? new ConferenceRecordingContinuityError(code)
          : new PersonalRecordingContinuityError(code),
      onStage: showResumeStage,
      assertActive: assertGoesOn,
    });
    if (managed.liveOnly && managed.liveEdgeRequired) await skipToLive(managed);
  } finally {
    channel.isRecovering = false;
    wakeAudioPacer();
  }
}

/** A network may let the connection hang in place of refusing it. */
function explainWait(failure: unknown): never {
  throw failure instanceof RecordingControlWaitTimeout
    ? new UserFacingError(t(startFailure()))
    : failure;
}

/** Nothing is captured before the service is ready for it. One that does not manage the recording is always ready. */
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
