import { service } from '#base/testing/service.ts';
import { expect, test, vi } from 'vitest';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { managedRecordingApi } from '#features/realtime/managed/api.ts';
import { TestDevice } from '#features/realtime/managed/testDevice.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { useRecorderStore } from '../recorderStore.ts';

vi.setConfig({ testTimeout: 90_000 });
const recorder = useRecorderStore.getState;

test('an earlier recording that cannot be reached again is ended, and a new one begins', async () => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  const device = new TestDevice();
  await device.connect();
  await device.record(5);
  await device.send();
  const { id } = device.recording;
  device.socket!.close();
  device.recording.dispose();

  await service.script('GET /ws/realtime/transcribe', { close: 1011 }, 2);
  await recorder().startRecording();
  expect(recorder()).toMatchObject({ recording: true, starting: false, error: undefined });
  const { snapshot } = await managedRecordingApi.getRealtimeRecording(id);
  expect([RecordingState.STOPPING, RecordingState.STOPPED]).toContain(snapshot!.state);
  recorder().stopRecording();
  await expect.poll(() => recorder().saving, { timeout: 40_000 }).toBe(false);
});
