import { showResumeStage } from '#features/recorder/changes.ts';
import type { ConferenceRecordingTarget } from '#records/conferences/target.ts';
import { wakeAudioPacer } from '../audio/pacing.ts';
import { rememberCaptureIntent } from '../channel/captureIntent.ts';
import { channel } from '../channel/channel.ts';
import { connectRealtime } from '../channel/connect.ts';
import {
  ConferenceRecordingContinuityError,
  PersonalRecordingContinuityError,
} from '#features/continuity/opening/failures.ts';
import { reattachManagedRecording } from '#features/continuity/opening/reattach.ts';
import type { ManagedRecordingContinuity } from '#features/continuity/continuity.ts';

/** "awaits_user": an earlier recording was paused, and its user has to say that it goes on. */
type Readiness = 'capture' | 'awaits_user';

interface ReadyPlan {
  /** An earlier recording goes on. */
  isRestored: boolean;
  conferenceTarget?: ConferenceRecordingTarget;
  /** Fails once the start is not to go on any more. */
  assertGoesOn(): void;
}

/** Takes up an earlier recording. */
async function reattach(
  continuity: ManagedRecordingContinuity,
  { conferenceTarget, assertGoesOn }: ReadyPlan,
): Promise<Readiness> {
  channel.isRecovering = true;
  try {
    await continuity.waitFor(() => channel.connection.isStarted);
    const state = await reattachManagedRecording(continuity, {
      failure: (code) =>
        conferenceTarget
          ? new ConferenceRecordingContinuityError(code)
          : new PersonalRecordingContinuityError(code),
      onStage: showResumeStage,
      // Should this attempt fail, the next one finds a pause that no user has made.
      onGoesOn: () => rememberCaptureIntent('active'),
      assertActive: assertGoesOn,
    });
    if (state === 'awaiting_user_confirmation') return 'awaits_user';
    if (continuity.liveOnly && continuity.liveEdgeRequired) await continuity.skipToLive();
    return 'capture';
  } finally {
    channel.isRecovering = false;
    wakeAudioPacer();
  }
}

/** Nothing is captured before the service is ready for it. One that does not manage the recording is always ready. */
export async function untilServiceReady(plan: ReadyPlan): Promise<Readiness> {
  const { continuity } = channel;
  if (!continuity) return 'capture';
  showResumeStage(plan.isRestored ? 'attaching' : 'preparing');
  void connectRealtime();
  let readiness: Readiness = 'capture';
  if (plan.isRestored) readiness = await reattach(continuity, plan);
  else await continuity.waitFor(() => continuity.captureReady);
  showResumeStage();
  return readiness;
}
