/*
 * Checks what a running or starting recording does when its microphone is muted or unplugged. Real
 * streams are opened through a wrapped getUserMedia that collects them, so a test can fire track
 * events by hand and see afterwards whether the streams were released. The recorder store and the
 * list of streams are shared between the tests, and stopRecording brings both back to a state from
 * which the next test can start.
 */
import { service } from '#base/testing/service.ts';
import { expect, test, vi } from 'vitest';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { registerAppCallbacks } from '#transport/appCallbacks.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { registerRecorderActions } from '#features/recorderState/actions.ts';
import { managedRecording } from '#features/realtime/transcription.ts';
import { t } from '#i18n/texts.ts';
import { recorderActions } from '../recorderActions.ts';

registerRecorderActions(async () => recorderActions);

registerAppCallbacks({
  loadRecordingRecoveries: () => import('#features/upload/recovery/unsentRecordings.ts'),
});

const recorder = useRecorderStore.getState;

const microphones: MediaStream[] = [];
/**
 * Bound before the spy replaces the method: the wrapper has to call the real one, which fails
 * without its MediaDevices object.
 */
const openMicrophone = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);
vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockImplementation(async (wanted) => {
  microphones.push(await openMicrophone(wanted));
  return microphones.at(-1)!;
});

const signIn = async () => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
};

const startRecording = async () => {
  await signIn();
  await recorder().startRecording({ startNew: true });
  await expect.poll(() => recorder().elapsed).toBeGreaterThanOrEqual(2);
};

const stopRecording = async () => {
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
  // splice(0) returns the collected streams and empties the list, so the next test finds its own
  // stream at index 0. A stream stays active while one of its tracks is live, so an empty result
  // means that the microphones were released.
  expect(microphones.splice(0).filter(({ active }) => active)).toEqual([]);
};

test('a recording whose microphone is muted continues, and has sound again after the unmute', async () => {
  await startRecording();
  const [track] = microphones[0]!.getAudioTracks();
  track!.dispatchEvent(new Event('mute'));
  await expect.poll(() => recorder().isMuted).toBe(true);
  expect(recorder().phase).toBe('recording');
  track!.dispatchEvent(new Event('unmute'));
  expect(recorder()).toMatchObject({ phase: 'recording', isMuted: false });
  // One entry means that the mute has opened no second microphone, and active means that the first
  // one was not closed.
  expect(microphones).toEqual([expect.objectContaining({ active: true })]);
  await stopRecording();
});

test('pauses when the microphone is unplugged, and continues with another one', async () => {
  await startRecording();

  // The event is dispatched by hand because stopping a track from a script fires no "ended" event.
  microphones[0]!.getAudioTracks()[0]!.dispatchEvent(new Event('ended'));
  expect(recorder()).toMatchObject({
    phase: 'paused',
    pauseReason: RecordingPauseReason.CAPTURE_DEVICE_UNAVAILABLE,
  });
  // The phase changes at once, but the work of pausing goes on behind it. The test resumes only
  // when that is done.
  await expect.poll(() => recorder().pausing).toBe(false);

  await recorder().resumeRecording();
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  await expect.poll(() => recorder().elapsed).toBeGreaterThanOrEqual(4);
  // The recording must also contain the other people in a video call, who are heard from the loudspeaker.
  const settings = microphones.map((stream) => stream.getAudioTracks()[0]!.getSettings());
  const whole = { echoCancellation: false, noiseSuppression: true, autoGainControl: true };
  // One entry for each opened microphone: the second one must get the same settings as the first.
  expect(settings).toMatchObject([whole, whole]);
  await stopRecording();
});

test('a start that waits for the service ends at once if the microphone is unplugged', async () => {
  await signIn();
  // The held connection keeps the start waiting after the microphone is open.
  await service.script('GET /ws/realtime/transcribe', { held: true }, 9);
  const start = recorder().startRecording({ startNew: true });
  await expect.poll(managedRecording).toBeDefined();
  // Taken before the event, so that the check below asks the signal of this very attempt.
  const { signal } = managedRecording()!;
  await expect.poll(() => recorder().resumeStage).toBe('preparing');
  microphones[0]!.getAudioTracks()[0]!.dispatchEvent(new Event('ended'));
  // Another page may now have the recording.
  expect(signal.aborted).toBe(true);
  // The start resolves instead of rejecting, and the failure is found in the store. The connection
  // is released only afterwards, so the start has to end without it.
  await start;
  expect(recorder()).toMatchObject({ phase: 'idle', error: t('microphone.interrupted') });
  await service.release();
});
