import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { visibilityDiagnostics } from '#transport/telemetry/visibilityDiagnostics.ts';
import { t } from '#texts/texts.ts';
import { finishStoppedRecording } from '../finish/finishStoppedRecording.ts';
import { running } from '#features/recorder/running.ts';
import { showError } from '#features/recorder/changes.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import type { LocalCopies } from '../take/localCopies.ts';
import { preserveRecording } from '../take/preserveRecording.ts';
import type { PreparedTake } from '../take/take.ts';

/** The recorder gave up by itself: what it has is saved, and lacks the rest. */
function endBrokenRecording({ recorder, source }: PreparedTake, copies: LocalCopies, event: Event) {
  const { recording, stopRecording } = useRecorderStore.getState();
  if (running.capture.recorder !== recorder || !recording) return;
  reportClientErrorThrottled('recording-encoder', 'unexpected_stop', {
    event: event.type,
    error_name: (event as ErrorEvent).error?.name,
    mime: recorder.mimeType,
    source,
    captured_bytes: copies.capturedBytes,
    mix_sample_rate: running.capture.inputs?.sampleRate,
    ...visibilityDiagnostics(),
  });
  stopRecording({ reason: 'interrupted', isIncomplete: true });
  showError(t('errors.recordingInterrupted'));
}

/** Follows what the recorder writes, from its first second until it has stopped. */
export function followRecorder(take: PreparedTake, copies: LocalCopies): void {
  const { recorder } = take;
  /** Set once the user is gone: then the recording is kept for them, and not saved. */
  let keepForOwner: (() => void) | undefined;

  const stopForRecovery = (): Promise<void> =>
    new Promise((resolve) => {
      const durationSec = Math.max(1, running.clock.elapsedSeconds);
      keepForOwner = () => resolve(preserveRecording(take, copies, durationSec));
      copies.segmented?.stopForRecovery();
      // One that was stopped a moment ago still hands over its last second, and then ends.
      if (recorder.state !== 'inactive') recorder.stop();
    });

  async function end(): Promise<void> {
    await copies.finishShellFile();
    if (running.capture.stopForRecovery === stopForRecovery)
      running.capture.stopForRecovery = undefined;
    if (keepForOwner) keepForOwner();
    else await finishStoppedRecording(take, copies);
  }

  recorder.ondataavailable = ({ data }) => copies.add(data);
  recorder.onerror = (event) => endBrokenRecording(take, copies, event);
  recorder.onstop = () => {
    endBrokenRecording(take, copies, new Event('stop'));
    void end();
  };
  running.capture.stopForRecovery = stopForRecovery;
}
