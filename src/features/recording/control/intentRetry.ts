/*
 * Schedules a timer that repeats a pending pause or continuation to the service, as long as the
 * browser is online and fewer than two tries have been counted. The conditions are checked when
 * the timer is set and again when it fires, because the recording may have changed in between. The
 * timer and the count are kept in `running.control`, so all calls share one pending retry.
 */
import { managedRecording } from '#features/realtime/transcription.ts';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import { recordingGuard } from '#features/recorder/current.ts';
import { cancelIntentRetry, running } from '#features/recorder/running.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { resumeRecording } from './resume.ts';
import { sealManagedPause } from './sealPause.ts';

const delayMs = 2000;
const maximumRetries = 2;

/** Tells the service again that the user has paused, or gone on, while it could not hear it. */
export function retryPendingCaptureIntent({ immediate = false } = {}): void {
  const continuity = managedRecording();
  const { control } = running;
  if (immediate) cancelIntentRetry();
  const isPossible = continuity?.pendingCaptureIntent && !continuity.stopping && navigator.onLine;
  if (!isPossible || control.intentRetry || control.intentRetries >= maximumRetries) return;

  const isSameRecording = recordingGuard();
  const retry = async (): Promise<void> => {
    control.intentRetry = undefined;
    const { recording, stopping, pausing, resuming, paused } = useRecorderStore.getState();
    const isWanted = isSameRecording() && managedRecording() === continuity;
    if (!isWanted || !recording || stopping || continuity.stopping || !navigator.onLine) return;
    // A change is still in progress, so look again after 2 seconds without counting a try. The
    // field was cleared above, as the new call would otherwise return at its check for a pending
    // timer.
    if (pausing || resuming) return retryPendingCaptureIntent();
    control.intentRetries += 1;
    if (continuity.pendingCaptureIntent === 'paused') {
      sealManagedPause(continuity, continuity.request(RecordingControlAction.PAUSE));
    } else if (paused) {
      await resumeRecording({ isRetry: true });
    }
  };
  control.intentRetry = setTimeout(retry, immediate ? 0 : delayMs);
}
