/*
 * Opens the phone's recorder for a coming recording and hands it over started but paused. A
 * failure is reported and then answered with undefined, like a phone that cannot record in the
 * background, so the caller has one case for both. Only an abort makes it throw.
 */
import { clipText } from '#transport/telemetry/userAgent.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { visibilityDiagnostics } from '#transport/telemetry/visibilityDiagnostics.ts';
import { t } from '#texts/texts.ts';
import {
  createNativeRecorderCapture,
  type NativeRecorderCapture,
} from '#features/recorder/native/nativeRecorderCapture.ts';
import { canCaptureNativelyInBackground } from '#features/recorder/native/recorderPlugin.ts';

export const nativeSampleRate = 16_000;

/** Opens the phone's own recorder, which goes on in the background. Nothing where it cannot. */
export async function startNativeMicrophone(
  signal: AbortSignal,
): Promise<NativeRecorderCapture | undefined> {
  if (!(await canCaptureNativelyInBackground())) return undefined;
  let microphone: NativeRecorderCapture | undefined;
  try {
    microphone = createNativeRecorderCapture(nativeSampleRate, t('recorder.fileNamePrefix'));
    await microphone.start();
    // Nothing is kept before the recording begins.
    await microphone.pause();
  } catch (failure) {
    const { name, message } = failure as Error;
    reportClientErrorThrottled('recording-start', 'native_microphone_unavailable', {
      cause_name: name,
      cause_message: clipText(message, 200),
      ...visibilityDiagnostics(),
    });
    // A failure to abandon must not hide the result. Clearing the variable keeps the abort check
    // below from abandoning it twice.
    await microphone?.abandon().catch(() => {});
    microphone = undefined;
  }
  // The signal may have been aborted during the awaits above. The caller gets no microphone then,
  // so it is given up here before the throw.
  if (signal.aborted) {
    await microphone?.abandon().catch(() => {});
    signal.throwIfAborted();
  }
  return microphone;
}
