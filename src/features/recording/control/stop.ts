import { finishRealtimeCapture } from '#features/realtime/audio/realtimeCapture.ts';
import { closeRealtimeAudio } from '#features/realtime/audio/drain.ts';
import { channel } from '#features/realtime/channel/channel.ts';
import { beginRealtimeDrain } from '#features/realtime/channel/reset.ts';
import { deleteConferenceRealtimeCheckpoint } from '#features/realtime/checkpoints/keepCheckpoint.ts';
import {
  RecordingControlAction,
  RecordingPauseReason,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import { clearConferenceRecordingPointer } from '#features/recorder/conference/recoveryPointer.ts';
import { stopClock } from '#features/recorder/clock.ts';
import { running } from '#features/recorder/running.ts';
import { showError, showStop } from '#features/recorder/changes.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import type { StopOptions } from '#features/recorder/steps.ts';
import { markAudioIncomplete } from '#features/realtime/channel/incompleteAudio.ts';
import { afterLateSound } from './lateSound.ts';
import { pauseRecording } from './pause.ts';

/** A finished conference recording is not to be continued by the next page. */
function forgetConferenceRecording(): void {
  const { conference } = channel.session;
  if (!conference) return;
  const { ownerId, target } = conference;
  clearConferenceRecordingPointer(ownerId, target);
  channel.session.conference = undefined;
  void deleteConferenceRealtimeCheckpoint(ownerId, target);
}

/** What has been heard is still transcribed. */
async function drain(isEndedByService: boolean): Promise<void> {
  const { continuity } = channel;
  if (!continuity || (continuity.liveOnly && !isEndedByService)) return closeRealtimeAudio();
  await finishRealtimeCapture();
  if (!isEndedByService) await continuity.persisted();
}

/** Ends the recording. Its last seconds, and all the rest, are then taken care of by the finish. */
export function stopRecording({
  reason = 'completed',
  pauseReason = RecordingPauseReason.UNSPECIFIED,
  isIncomplete = false,
  isEndedByService = false,
}: StopOptions): void {
  const { recording, stopping } = useRecorderStore.getState();
  const { continuity } = channel;
  if (!recording || stopping) return;
  if (continuity && reason === 'interrupted' && !isIncomplete) return pauseRecording(pauseReason);

  if (isIncomplete) markAudioIncomplete();
  if (reason === 'completed' && !isEndedByService) forgetConferenceRecording();
  beginRealtimeDrain();
  // Should it fail, the finish asks again.
  if (!isEndedByService) continuity?.request(RecordingControlAction.STOP).catch(() => {});
  stopClock();
  const { recorder, segmented } = running.capture;
  showStop(recorder !== undefined);
  // What went wrong on the way was told there, and would sound now as if this recording had not been saved.
  if (reason === 'completed' && !isEndedByService) showError();
  running.control.stopDrain = afterLateSound(async () => {
    const drained = drain(isEndedByService);
    segmented?.stop();
    if (recorder && recorder.state !== 'inactive') recorder.stop();
    await drained;
  });
  running.control.stopDrain.catch(() => {});
}
