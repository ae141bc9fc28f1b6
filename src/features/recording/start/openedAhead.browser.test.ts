import { service } from '#base/testing/service.ts';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { registerRecorderSteps } from '#features/recorder/steps.ts';
import { t } from '#texts/texts.ts';
import { recorderSteps } from '../recorderSteps.ts';

registerRecorderSteps(async () => recorderSteps);

vi.setConfig({ testTimeout: 90_000 });
const patience = { timeout: 40_000 };
const recorder = useRecorderStore.getState;
const connections = async () =>
  (await service.requests()).filter(({ call }) => call === 'GET /ws/realtime/transcribe');

beforeEach(async () => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
});
afterEach(() => vi.restoreAllMocks());

test('a recording takes over the microphone and the connection that were opened ahead', async () => {
  const opening = vi.spyOn(navigator.mediaDevices, 'getUserMedia');
  await recorder().startRecording();
  expect(recorder()).toMatchObject({ recording: true, error: undefined });
  expect(opening).toHaveBeenCalledOnce();
  expect(await connections()).toHaveLength(1);
  recorder().stopRecording();
  await expect.poll(recorder, patience).toMatchObject({ stopping: false, saving: false });
});

test('a refused microphone leaves no connection open', async () => {
  const refusal = new DOMException('', 'NotAllowedError');
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockRejectedValue(refusal);
  const closing = vi.spyOn(WebSocket.prototype, 'close');
  await recorder().startRecording();
  expect(recorder()).toMatchObject({ starting: false, error: t('errors.micDenied') });
  await expect.poll(() => closing.mock.calls.length, patience).toBe((await connections()).length);
});
