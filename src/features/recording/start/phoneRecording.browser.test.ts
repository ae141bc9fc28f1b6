/*
 * Runs whole recordings on a simulated phone whose own recorder keeps the sound, from the start to
 * the saved moment or stored file. The tests feed samples into the phone, change its answers or
 * break the storage and network around it, and then compare the recorder's state and the saved
 * sizes with the phone's own files. The phone, its files and its list of calls are shared by the
 * tests in order, so later tests take the newest file and compare call counts with earlier ones.
 */
import { service } from '#base/testing/service.ts';
import { expect, onTestFinished, test, vi } from 'vitest';
import { installMobileShell } from '#hosts/doubles/mobile.ts';

/**
 * The modules below are imported dynamically because static imports would be evaluated before this
 * line, when the page doesn't yet look like a phone.
 */
const phone = installMobileShell({ microphone: 'granted' });
const { useAuthStore } = await import('#features/account/session/authStore.ts');
const { momentsApi } = await import('#models/moments/api.ts');
const { t } = await import('#i18n/texts.ts');
const { registerAppCallbacks } = await import('#transport/appCallbacks.ts');
const { managedRecording } = await import('#features/realtime/transcription.ts');
const { readAllPcmFrames } = await import('#features/continuity/device/pcmStore.ts');
const { storedFiles } = await import('#features/upload/copies/fileDatabase.ts');
const { currentTake } = await import('#features/recorderState/currentTake.ts');
const { useRecorderStore } = await import('#features/recorderState/recorderStore.ts');
const { registerRecorderActions } = await import('#features/recorderState/actions.ts');
const { recorderActions } = await import('../recorderActions.ts');

registerRecorderActions(async () => recorderActions);

registerAppCallbacks({
  loadRecordingRecoveries: () => import('#features/upload/recovery/unsentRecordings.ts'),
});

const recorder = useRecorderStore.getState;

/** Simulates speech until the returned function is called. */
function speak() {
  // At 16,000 samples per second, 3200 samples last 200 ms, which is also the interval below. The
  // simulated speech therefore arrives at the speed of real sound. The peak of 12,000 stays well
  // inside the 16-bit limit of 32,767.
  const speech = Int16Array.from({ length: 3200 }, (_, index) => 12_000 * Math.sin(index / 5));
  const speaking = setInterval(() => phone.recorder.capture(speech), 200);
  return () => clearInterval(speaking);
}

test('transcribes what the phone itself records, and uploads the file of the phone', async () => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  await recorder().startRecording({ startNew: true });
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  expect(phone.inputsOf('NativeRecorder.start')).toMatchObject([{ sampleRate: 16_000 }]);

  // Speech goes on until the first words arrive, because the service can only transcribe sound
  // that has reached it.
  const fallSilent = speak();
  await expect.poll(() => recorder().segments.length).toBeGreaterThan(0);
  fallSilent();

  // The phone may need long to delete its own copy, which must not delay the save.
  phone.answer('NativeRecorder.discard', new Promise(() => {}));
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
  const { sources } = await momentsApi.getMoment(recorder().lastSavedMomentId!);
  const [file] = phone.phoneFiles.values();
  expect(sources).toMatchObject([{ type: 'audio', size_bytes: file!.size }]);
  // The phone was asked to delete its copy, although that request is still unanswered when the
  // moment is saved.
  expect(phone.inputsOf('NativeRecorder.discard')).toHaveLength(1);
  // Replaces the answer that never comes, because the later tests use the same phone.
  phone.answer('NativeRecorder.discard', undefined);
});

test('pauses when the storage of the phone is full, and saves the sound up to that point', async () => {
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  await recorder().startRecording({ startNew: true });
  const fallSilent = speak();
  // Records two seconds first, so that there is sound to save when the storage fails.
  await expect.poll(() => recorder().elapsed).toBeGreaterThanOrEqual(2);
  // From here on, each `put` into IndexedDB fails in the whole page, not only for the sound.
  const disk = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('The disk is full', 'QuotaExceededError');
  });
  await expect.poll(() => recorder().pauseReason).toBe('storage');
  // The speech must last until the pause, because a full disk is noticed only when something is
  // written.
  fallSilent();

  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
  // The storage recovers only after the moment has been saved, so the save had to succeed without
  // any working `put`.
  disk.mockRestore();
  expect(recorder().finishError).toBeUndefined();
  const { sources } = await momentsApi.getMoment(recorder().lastSavedMomentId!);
  // The phone still has the file of the test before, so the first file would be the wrong one.
  const recorded = [...phone.phoneFiles.values()].at(-1)!;
  expect(sources).toMatchObject([{ type: 'audio', size_bytes: recorded.size }]);
  await expect.poll(() => recorder().localCommitPending).toBe(false);
});

test('a phone without a network keeps only the newest live audio on its disk', async () => {
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  await recorder().startRecording({ startNew: true });
  // Registered before the network is cut, so that the service is restored even if an expectation
  // fails.
  onTestFinished(async () => void (await service.reset()));
  await service.script('GET /ws/realtime/transcribe', { close: 1013 }, 99);
  await service.cut();
  const { id, sound } = managedRecording()!;
  // 300 captures of 200 ms make one minute of sound, fed in as fast as the loop allows.
  for (let captured = 1; captured <= 300; captured += 1) {
    phone.recorder.capture(new Int16Array(3200));
    // Pauses the loop after each 30 captures, or 6 seconds of sound, to let the phone and then the
    // page finish their pending work. That happens ten times, at 30, 60 and so on up to 300.
    if (captured % 30 > 0) continue;
    await currentTake()!.sound!.phone!.drain();
    await sound.flush();
  }
  // If each capture stayed on the disk as one frame, there would be 300. Fewer than 150 means that
  // older ones were removed while nothing could be sent.
  await expect.poll(async () => (await readAllPcmFrames(id)).length).toBeLessThan(150);
  await useAuthStore.getState().signOut();
});

test('stays paused if the phone does not give its microphone back', async () => {
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  await recorder().startRecording({ startNew: true });
  phone.emit('NativeRecorder', 'state', { state: 'interrupted', reason: 'call' });
  // Waits for the pause to finish, so that the attempt to resume doesn't overlap with it.
  await expect.poll(() => recorder().pausing).toBe(false);
  const plugin = phone.plugins.NativeRecorder!;
  const { resume } = plugin;
  // The text of this error must not reach the user. `nativeInputs` replaces whatever the phone
  // reports with the translated message that is expected below.
  plugin.resume = () => Promise.reject(new Error('The microphone is not allowed'));
  await recorder().resumeRecording();
  expect(recorder()).toMatchObject({
    phase: 'paused',
    error: t('microphone.interrupted'),
  });
  // The failed attempt must leave the recording usable: with the phone's own function back, the
  // same recording goes on and the error disappears.
  plugin.resume = resume;
  await recorder().resumeRecording();
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  await useAuthStore.getState().signOut();
});

test('keeps the recording of a phone when its user signs out', async () => {
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  await recorder().startRecording({ startNew: true });
  const calls = () => phone.inputsOf('NativeRecorder.stop').length;
  // Earlier tests have stopped the phone's recorder too, so only the difference counts.
  const earlierCalls = calls();
  const fallSilent = speak();
  await expect.poll(() => recorder().elapsed).toBeGreaterThanOrEqual(2);
  fallSilent();

  // Signing out while the recording runs has to end it and store its file on the device, because
  // no upload is awaited here.
  await useAuthStore.getState().signOut();
  await expect.poll(() => recorder().localCommitPending).toBe(false);
  const kept = await storedFiles.getAll();
  const recorded = [...phone.phoneFiles.values()].at(-1)!;
  expect(kept.map(({ blob }) => blob.size)).toContain(recorded.size);
  // A second stop would delete the file before it is read.
  expect(calls()).toBe(earlierCalls + 1);
});

test('shows an error if the phone cannot hand over its file, and leaves the file on the phone', async () => {
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  await recorder().startRecording({ startNew: true });
  // Counted before the stop, because earlier tests have discarded files as well.
  const discarded = phone.inputsOf('NativeRecorder.discard').length;
  phone.answer('NativeRecorder.stop', new Error('The file is busy'));
  recorder().stopRecording();
  await expect.poll(() => recorder().finishError).toBe(t('errors.saveRecordingFailed'));
  // An unchanged count shows that the phone wasn't asked to delete the file that it failed to hand
  // over.
  expect(phone.inputsOf('NativeRecorder.discard')).toHaveLength(discarded);
});
