import { service } from '#base/testing/service.ts';
import { expect, test, vi } from 'vitest';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { registerAppCallbacks } from '#transport/appCallbacks.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { registerRecorderActions } from '#features/recorder/actions.ts';
import { recorderActions } from '../recorderActions.ts';

registerRecorderActions(async () => recorderActions);

registerAppCallbacks({
  loadRecordingRecoveries: () => import('#features/upload/left/unsentRecordings.ts'),
});

const recorder = useRecorderStore.getState;

const microphones: MediaStream[] = [];
const openMicrophone = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);
vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockImplementation(async (wanted) => {
  microphones.push(await openMicrophone(wanted));
  return microphones.at(-1)!;
});

test('a recording whose microphone is pulled out waits, and goes on with the next one', async () => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  await recorder().startRecording({ startNew: true });
  await expect.poll(() => recorder().elapsed).toBeGreaterThanOrEqual(2);

  microphones[0]!.getAudioTracks()[0]!.dispatchEvent(new Event('ended'));
  expect(recorder()).toMatchObject({
    phase: 'paused',
    pauseReason: RecordingPauseReason.CAPTURE_DEVICE_UNAVAILABLE,
  });
  await expect.poll(() => recorder().pausing).toBe(false);

  await recorder().resumeRecording();
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  await expect.poll(() => recorder().elapsed).toBeGreaterThanOrEqual(4);
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
  expect(microphones.filter(({ active }) => active)).toEqual([]);
});
