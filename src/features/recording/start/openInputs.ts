import type { RecordingCapture } from '#features/microphone/captureShapes.ts';
import { roomSound } from '#features/microphone/devices/openStream.ts';
import {
  type NativeRecorderCapture,
  createNativeRecorderCapture,
} from '#features/microphone/native/nativeRecorderCapture.ts';
import {
  canCaptureNativelyInBackground,
  isNativeRecorderAvailable,
} from '#features/microphone/native/recorderPlugin.ts';
import { openRecordingCapture } from '#features/microphone/sources/openCapture.ts';
import { UserFacingError } from '#features/microphone/userFacingError.ts';
import type { LoadedConferenceCheckpoint } from '#features/realtime/checkpoints/conferenceCheckpoint.ts';
import type { TakeSound } from '#features/recorderState/currentTake.ts';
import { turnMicrophone } from '#features/recorderState/turnMicrophone.ts';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { t } from '#i18n/texts.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { clipText } from '#transport/telemetry/userAgent.ts';
import { visibilityDiagnostics } from '#transport/telemetry/visibilityDiagnostics.ts';
import type { Take, TakeRequest } from '../take/take.ts';
import { interruptionHandlers, onNativeMicrophoneInterrupted } from './interruptions.ts';

const nativeSampleRate = 16_000;

/** Opens the phone's own recorder, which continues in the background. Returns undefined if that isn't possible. */
async function startNativeMicrophone(
  signal: AbortSignal,
): Promise<NativeRecorderCapture | undefined> {
  if (!(await canCaptureNativelyInBackground())) return undefined;
  let microphone: NativeRecorderCapture | undefined;
  try {
    microphone = createNativeRecorderCapture(nativeSampleRate, t('recorder.fileNamePrefix'));
    await microphone.start();
    // Pause the phone's recorder, because sound from before the start must not be kept.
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

/**
 * Returns the inputs for the phone's own recorder. The phone keeps the sound itself, so the page has only an empty
 * stream.
 */
const nativeInputs = (take: Take, microphone: NativeRecorderCapture): RecordingCapture => ({
  stream: new MediaStream(),
  pauseMicrophone: () => {},
  async resumeMicrophone() {
    try {
      await microphone.resume();
    } catch {
      throw new UserFacingError(t('microphone.interrupted'));
    }
    return undefined;
  },
  cleanup() {
    // After the recording has begun, the encoder stops the phone's recorder and keeps its file.
    if (take.phase === 'starting') microphone.abandon().catch(() => {});
  },
});

const suitsNativeMicrophone = (
  { source, programStream, conferenceTarget, ownerId }: TakeRequest,
  checkpoint?: LoadedConferenceCheckpoint,
): boolean =>
  source === 'microphone' &&
  !programStream &&
  !conferenceTarget &&
  !checkpoint &&
  ownerId !== undefined &&
  !getLocalRecordingStore() &&
  isNativeRecorderAvailable(nativeSampleRate);

/**
 * Returns the microphone settings. If no other sound is recorded, the microphone must also pick up the loudspeaker, for
 * example the other people in a video call.
 */
export const microphoneSoundOf = ({
  source,
  programStream,
  conferenceTarget,
}: Pick<TakeRequest, 'source' | 'programStream' | 'conferenceTarget'>) =>
  source === 'microphone' && !programStream && conferenceTarget?.broadcast_id === undefined
    ? roomSound
    : undefined;

/** Returns the sound that a conference plays to its audience, or the microphone if there is none. */
async function openProgram(take: Take, microphone: MediaStream): Promise<MediaStream> {
  const { programStream } = take.request;
  if (!programStream) return microphone;
  const program =
    typeof programStream === 'function' ? await programStream(microphone) : programStream;
  take.assertGoesOn();
  const tracks = program.getAudioTracks().filter(({ readyState }) => readyState === 'live');
  return new MediaStream(tracks);
}

/** Opens the inputs, and stores them in the take, which closes them later. */
export async function openInputs(
  take: Take,
  checkpoint?: LoadedConferenceCheckpoint,
): Promise<TakeSound> {
  const { request, signal } = take;
  const { source } = request;
  const phone = suitsNativeMicrophone(request, checkpoint)
    ? await startNativeMicrophone(signal)
    : undefined;
  if (phone) phone.onInterrupted = onNativeMicrophoneInterrupted(take);
  const inputs = phone
    ? nativeInputs(take, phone)
    : await openRecordingCapture(source, {
        signal,
        microphoneSound: microphoneSoundOf(request),
        ...interruptionHandlers(take),
      });
  try {
    take.assertGoesOn();
  } catch (failure) {
    inputs.cleanup();
    throw failure;
  }
  take.sound = { source, inputs, stream: inputs.stream, phone };
  if (checkpoint?.isMicrophoneOff) turnMicrophone(false);
  take.sound = { ...take.sound, stream: await openProgram(take, inputs.stream) };
  return take.sound;
}
