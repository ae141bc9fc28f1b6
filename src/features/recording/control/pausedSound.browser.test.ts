/*
 * Drives the recorder through its store actions in a browser, and checks which sound is kept when
 * a recording pauses, stops or loses its page, and how it behaves when the device refuses to store
 * sound. The tests run in order and share one session: the first group signs in, and the sign-out
 * is the last case. Each test waits until its recording is saved, so that the next one can start a
 * new recording.
 */
import { service } from '#base/testing/service.ts';
import { expect, test, vi } from 'vitest';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { registerRecorderActions } from '#features/recorderState/actions.ts';
import { managedRecording } from '#features/realtime/transcription.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { t } from '#i18n/texts.ts';
import { resetSession } from '#transport/session/generation.ts';
import { recorderActions } from '../recorderActions.ts';
import { runningTake } from '../take/take.ts';

registerRecorderActions(async () => recorderActions);

const recorder = useRecorderStore.getState;

test.each([
  ['is paused', () => recorder().pauseRecording()],
  ['is in a page that may be closed', () => window.dispatchEvent(new Event('beforeunload'))],
  [
    'is in a page that is hidden',
    () => {
      // `document.hidden` can't be assigned, so its getter is replaced. Listeners run before
      // `dispatchEvent` returns, so the real getter can be restored right after it.
      const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
      document.dispatchEvent(new Event('visibilitychange'));
      hidden.mockRestore();
    },
  ],
])('stores the last sound on the device when the recording %s', async (_, end) => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  await recorder().startRecording({ startNew: true });
  const { encoder, copies } = runningTake()!;
  const { primary } = copies!.pieces!;
  await expect.poll(() => primary.sequence).toBeGreaterThan(1);
  const handOver = vi.spyOn(encoder as MediaRecorder, 'requestData');
  // Taken just before the end, so that a higher number later proves that another piece was stored
  // because of it.
  const { sequence } = primary;
  end();
  // The encoder must deliver its sound now, and not only with the next second.
  expect(handOver).toHaveBeenCalledOnce();
  await expect.poll(() => primary.sequence).toBeGreaterThan(sequence);
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});

test('a pause waits for delayed system audio, but closes the microphone first', async () => {
  const opening = vi.spyOn(navigator.mediaDevices, 'getUserMedia');
  await recorder().startRecording({ startNew: true });
  // The spy still calls the real function, so its last result is the stream that the recorder
  // itself has opened.
  const microphone = (await opening.mock.results.at(-1)!.value) as MediaStream;
  const { encoder, sound } = runningTake()!;
  await expect.poll(() => recorder().elapsed).toBeGreaterThan(0);
  // Pretends that system audio arrives 500 ms late, so the encoder has to run on for a while after
  // the pause is requested.
  Object.assign(sound!.inputs, { behindMs: () => 500 });
  expect(microphone.active).toBe(true);
  // Reads the microphone's state inside the event, at the moment the encoder pauses. A later look
  // couldn't tell which of the two stopped first.
  const isHeardAtPause = new Promise((resolve) =>
    (encoder as MediaRecorder).addEventListener('pause', () => resolve(microphone.active)),
  );
  recorder().pauseRecording();
  expect(encoder!.state).toBe('recording');
  expect(await isHeardAtPause).toBe(false);
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});

test('shows that the device cannot store the sound, even after the service has confirmed the pause', async () => {
  await recorder().startRecording({ startNew: true });
  // In a long recording, the memory no longer has all sound.
  runningTake()!.copies!.memory.release();
  const disk = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new Error('The database is in use');
  });
  await expect.poll(() => recorder().pauseReason).toBe('storage');
  await expect.poll(() => recorder().pausing).toBe(false);
  // Read only after `pausing` has ended, because the report to the service can show its own
  // messages until then, and none may replace this one.
  expect(recorder().error).toBe(t('errors.chunkSaveFailed'));
  disk.mockRestore();
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});

test('keeps recording while the disk refuses all sound, and warns until it has room again', async () => {
  await recorder().startRecording({ startNew: true });
  const { primary } = runningTake()!.copies!.pieces!;
  const disk = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('The disk is full', 'QuotaExceededError');
  });
  // Chunks arrive about once a second, so eight waiting chunks need far more time than a usual
  // poll allows.
  await expect.poll(() => primary.unwrittenChunks, { timeout: 20_000 }).toBeGreaterThan(7);
  const error = t('errors.recordingRecoveryStorageFailed');
  expect(recorder()).toMatchObject({ phase: 'recording', error });
  disk.mockRestore();
  // The warning has to disappear without any action by the user, once the waiting chunks can be
  // written.
  await expect.poll(() => recorder().error).toBeUndefined();
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});

test('keeps recording on a full disk as long as only live audio is refused', async () => {
  await recorder().startRecording({ startNew: true });
  // Kept so that the replacement below can pass on writes to all other stores. It is a `function`
  // and not an arrow function because it needs the store as `this`.
  const { put } = IDBObjectStore.prototype;
  let refused = 0;
  const disk = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (
    this: IDBObjectStore,
    ...item
  ) {
    if (this.name !== 'audio') return put.apply(this, item);
    refused += 1;
    throw new DOMException('The disk is full', 'QuotaExceededError');
  });
  const { elapsed } = recorder();
  await expect.poll(() => recorder().elapsed).toBeGreaterThan(elapsed + 2);
  // Without this check, the test would also pass if no live audio had been written at all.
  expect(refused).toBeGreaterThan(0);
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  disk.mockRestore();
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});

test('reports a pause to the service as soon as a full disk has room again', async () => {
  await recorder().startRecording({ startNew: true });
  await expect.poll(() => recorder().elapsed).toBeGreaterThan(0);
  const disk = vi.spyOn(managedRecording()!.sound, 'flush');
  disk.mockRejectedValue(new DOMException('The disk is full', 'QuotaExceededError'));
  recorder().pauseRecording();
  // Waits for the failure before the disk is repaired, so that the pause can't succeed at the
  // first attempt.
  await expect(runningTake()!.control.captureFlush).rejects.toThrow('The disk is full');
  disk.mockRestore();
  // Focus ends the delay before the next attempt, which then flushes the sound again because the
  // stored flush has failed.
  window.dispatchEvent(new Event('focus'));
  await expect.poll(() => managedRecording()?.kept.captureIntent).toBeUndefined();
  // The intent is also forgotten when the service refuses a pause, so the state has to confirm
  // that the pause was made.
  expect(managedRecording()?.snapshot?.state).toBe(RecordingState.PAUSED);
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});

test.each([
  ['a stop', () => recorder().stopRecording()],
  ['a sign-out', () => resetSession()],
])('the last word before %s is in the recording', async (_, end) => {
  // Browsers let a page play sound without a click while it captures a microphone.
  const hearing = await navigator.mediaDevices.getUserMedia({ audio: true });
  const voice = new AudioContext();
  // A steady tone stands in for the voice, so its start is easy to find in the recorded samples.
  const word = voice.createOscillator();
  const microphone = voice.createMediaStreamDestination();
  word.connect(microphone);
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockResolvedValueOnce(microphone.stream);
  await recorder().startRecording({ startNew: true });
  const encoder = runningTake()!.encoder as MediaRecorder;
  const pieces: Blob[] = [];
  encoder.addEventListener('dataavailable', ({ data }) => pieces.push(data));
  await expect.poll(() => recorder().elapsed).toBeGreaterThan(0);
  // Starting slightly in the future on the audio clock makes the exact beginning of the tone
  // known.
  const begin = voice.currentTime + 0.1;
  word.start(begin);
  await expect.poll(() => voice.currentTime, { interval: 20 }).toBeGreaterThan(begin + 0.3);
  const spoken = voice.currentTime - begin;
  const stopped = new Promise((resolve) => encoder.addEventListener('stop', resolve));
  end();
  // A `MediaRecorder` delivers its last data before its `stop` event, so `pieces` is complete from
  // here on.
  await stopped;
  const sound = await voice.decodeAudioData(await new Blob(pieces).arrayBuffer());
  const heardFrom = sound.getChannelData(0).findIndex((sample) => Math.abs(sample) > 0.2);
  // Compares the length from the first loud sample to the end with the time the tone had played,
  // allowing 0.1 s of loss. For example, after 0.32 s of tone, a file of 2 s at 48,000 Hz whose
  // first loud sample is 81,600 holds 2 - 1.7 = 0.3 s, which is more than the required 0.22 s.
  expect(sound.duration - heardFrom / sound.sampleRate).toBeGreaterThan(spoken - 0.1);
  await expect.poll(recorder).toMatchObject({ saving: false, localCommitPending: false });
  hearing.getTracks().forEach((track) => track.stop());
  await voice.close();
});
