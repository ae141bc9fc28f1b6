import { startSpareContext } from '#features/realtime/audio/spareContext.ts';
import type { LoadedConferenceCheckpoint } from '#features/realtime/checkpoints/conferenceCheckpoint.ts';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { t } from '#texts/texts.ts';
import { openRecordingCapture } from '#features/microphone/sources/openCapture.ts';
import type { RecordingCapture } from '#features/microphone/captureShapes.ts';
import { running } from '#features/recorder/running.ts';
import {
  type NativeRecorderCapture,
  createNativeRecorderCapture,
} from '#features/microphone/native/nativeRecorderCapture.ts';
import {
  canCaptureNativelyInBackground,
  isNativeRecorderAvailable,
} from '#features/microphone/native/recorderPlugin.ts';
import { SpokenError } from '#features/microphone/spokenError.ts';
import {
  interruptionHandlers,
  onNativeMicrophoneInterrupted,
  onSystemAudioFailure,
} from './interruptions.ts';
import { type Take, assertGoesOn } from '../take/take.ts';
import { clipText } from '#transport/telemetry/userAgent.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { visibilityDiagnostics } from '#transport/telemetry/visibilityDiagnostics.ts';

const nativeSampleRate = 16_000;

/** Opens the phone's own recorder, which goes on in the background. Nothing where it cannot. */
async function startNativeMicrophone(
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
    await microphone?.abandon().catch(() => {});
    microphone = undefined;
  }
  if (signal.aborted) {
    await microphone?.abandon().catch(() => {});
    signal.throwIfAborted();
  }
  return microphone;
}

/** The phone holds the sound itself: what the page has of it is an empty stream. */
const nativeInputs = (microphone: NativeRecorderCapture): RecordingCapture => ({
  stream: new MediaStream(),
  pauseMicrophone: () => {},
  async resumeMicrophone() {
    try {
      await microphone.resume();
    } catch {
      throw new SpokenError(t('microphone.interrupted'));
    }
    return undefined;
  },
  cleanup() {
    // A recording that has begun is ended, and kept, by its recorder.
    if (!running.capture.recorder) microphone.abandon().catch(() => {});
  },
});

const suitsNativeMicrophone = (take: Take, checkpoint?: LoadedConferenceCheckpoint): boolean =>
  take.source === 'microphone' &&
  !take.programStream &&
  !take.conferenceTarget &&
  !checkpoint &&
  take.ownerId !== undefined &&
  !getLocalRecordingStore() &&
  isNativeRecorderAvailable(nativeSampleRate);

/** Opens what is to be recorded. The recorder holds it from then on. */
export async function openInputs(
  take: Take,
  checkpoint?: LoadedConferenceCheckpoint,
): Promise<RecordingCapture> {
  const { signal } = take.controller;
  const nativeMicrophone = suitsNativeMicrophone(take, checkpoint)
    ? await startNativeMicrophone(signal)
    : undefined;
  if (nativeMicrophone) nativeMicrophone.onInterrupted = onNativeMicrophoneInterrupted(take);
  if (!nativeMicrophone) startSpareContext();
  const inputs = nativeMicrophone
    ? nativeInputs(nativeMicrophone)
    : await openRecordingCapture(take.source, onSystemAudioFailure(take), {
        signal,
        ...interruptionHandlers(take),
      });
  try {
    assertGoesOn(take);
  } catch (failure) {
    inputs.cleanup();
    throw failure;
  }
  Object.assign(running.capture, {
    source: take.source,
    inputs,
    stream: inputs.stream,
    nativeMicrophone,
  });
  return inputs;
}

/** What a conference plays to its audience, in place of the microphone. */
export async function openProgram(take: Take, { stream }: RecordingCapture): Promise<MediaStream> {
  const { programStream } = take;
  const program = typeof programStream === 'function' ? await programStream(stream) : programStream;
  assertGoesOn(take);
  const tracks = program!.getAudioTracks().filter(({ readyState }) => readyState === 'live');
  const recorded = new MediaStream(tracks);
  Object.assign(running.capture, { stream: recorded, programStream: recorded });
  return recorded;
}
