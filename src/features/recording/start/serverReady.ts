import { wakeAudioPacer } from '#features/realtime/audio/pacing.ts';
import { channel } from '#features/realtime/channel/channel.ts';
import { connectRealtime } from '#features/realtime/channel/connect.ts';
import {
  ConferenceRecordingContinuityError,
  PersonalRecordingContinuityError,
} from '#features/realtime/continue/failures.ts';
import { reattachManagedRecording } from '#features/realtime/continue/reattach.ts';
import type { ManagedRecordingContinuity } from '#features/realtime/managed/continuity.ts';
import { showResumeStage } from '#features/recorder/changes.ts';
import { rememberCaptureIntent } from '../control/captureIntent.ts';
import { assertGoesOn, type Take } from '../take/take.ts';

/** Takes up an earlier recording. Tells whether the user has to say that it goes on. */
async function reattach(take: Take, continuity: ManagedRecordingContinuity): Promise<boolean> {
  channel.isRecovering = true;
  try {
    await continuity.waitFor(() => channel.connection.isStarted);
    const state = await reattachManagedRecording(continuity, {
      failure: (code) =>
        take.conferenceTarget
          ? new ConferenceRecordingContinuityError(code)
          : new PersonalRecordingContinuityError(code),
      onStage: showResumeStage,
      // Should this attempt fail, the next one finds a pause that no user has made.
      onGoesOn: () => rememberCaptureIntent('active'),
      assertActive: () => assertGoesOn(take),
    });
    if (state === 'awaiting_user_confirmation') return true;
    if (continuity.liveOnly && continuity.liveEdgeRequired) await continuity.skipToLive();
    return false;
  } finally {
    channel.isRecovering = false;
    wakeAudioPacer();
  }
}

/** Nothing is captured before the service is ready for it. Tells whether the user has to say that it goes on. */
export async function untilServerReady(
  take: Take,
  continuity: ManagedRecordingContinuity,
  isRestored: boolean,
): Promise<boolean> {
  take.stages.enter('server_ready');
  showResumeStage(isRestored ? 'attaching' : 'preparing');
  void connectRealtime();
  let awaitsUser = false;
  if (isRestored) awaitsUser = await reattach(take, continuity);
  else await continuity.waitFor(() => continuity.captureReady);
  showResumeStage();
  return awaitsUser;
}
