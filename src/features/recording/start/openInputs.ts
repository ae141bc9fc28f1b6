import type { LoadedConferenceCheckpoint } from '#features/realtime/checkpoints/conferenceCheckpoint.ts';
import { startSpareContext } from '#features/realtime/audio/spareContext.ts';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { t } from '#i18n/texts.ts';
import { roomSound } from '#features/microphone/devices/openStream.ts';
import { openRecordingCapture } from '#features/microphone/sources/openCapture.ts';
import type { RecordingCapture } from '#features/microphone/captureShapes.ts';
import type { TakeSound } from '#features/recorderState/currentTake.ts';
import { turnMicrophone } from '#features/recorderState/turnMicrophone.ts';
import {
  type NativeRecorderCapture,
  createNativeRecorderCapture,
} from '#features/microphone/native/nativeRecorderCapture.ts';
import {
  canCaptureNativelyInBackground,
  isNativeRecorderAvailable,
} from '#features/microphone/native/recorderPlugin.ts';
import { UserFacingError } from '#features/microphone/userFacingError.ts';
import { interruptionHandlers, onNativeMicrophoneInterrupted } from './interruptions.ts';
import type { Take, TakeRequest } from '../take/take.ts';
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
    // A recording that has begun is ended, and kept, by its recorder.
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
 * A recording of the microphone alone holds what the loudspeaker plays, too, as the others in a video call. With the sound
 * of the device they would be in it twice, and the audience of a broadcast would hear itself.
 */
export const microphoneSoundOf = ({
  source,
  programStream,
  conferenceTarget,
}: Pick<TakeRequest, 'source' | 'programStream' | 'conferenceTarget'>) =>
  source === 'microphone' && !programStream && conferenceTarget?.broadcast_id === undefined
    ? roomSound
    : undefined;

/** What a conference plays to its audience, in place of the microphone. */
async function openProgram(take: Take, microphone: MediaStream): Promise<MediaStream> {
  const { programStream } = take.request;
  if (!programStream) return microphone;
  const program =
    typeof programStream === 'function' ? await programStream(microphone) : programStream;
  take.assertGoesOn();
  const tracks = program.getAudioTracks().filter(({ readyState }) => readyState === 'live');
  return new MediaStream(tracks);
}

/** Opens what is to be recorded. The recorder holds it from then on. */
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
  if (!phone) startSpareContext();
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
