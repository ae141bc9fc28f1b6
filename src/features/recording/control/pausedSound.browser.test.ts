import { service } from '#base/testing/service.ts';
import { expect, test, vi } from 'vitest';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { running } from '#features/recorder/running.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import type { SegmentedRecordingCapture } from '#features/upload/segmented/capture.ts';
import { registerRecorderSteps } from '#features/recorder/steps.ts';
import { recorderSteps } from '../recorderSteps.ts';

registerRecorderSteps(async () => recorderSteps);

vi.setConfig({ testTimeout: 90_000 });
const patience = { timeout: 40_000 };
const recorder = useRecorderStore.getState;
const halfASecond = () => new Promise((resolve) => setTimeout(resolve, 500));

test.each([
  ['is paused', () => recorder().pauseRecording()],
  ['is about to lose its page', () => window.dispatchEvent(new Event('beforeunload'))],
])('all that was said is on the device when a recording %s', async (_, end) => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  await recorder().startRecording(true);
  const { primary } = running.capture.segmented as SegmentedRecordingCapture;
  await expect.poll(() => primary.sequence, { ...patience, interval: 20 }).toBe(2);
  await halfASecond();
  end();
  // Sooner than the next second would have been handed over.
  await vi.waitFor(() => expect(primary.sequence).toBe(3), { timeout: 450, interval: 20 });
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId, patience).toBeDefined();
});

test('a pause waits for the sound of the device that is still on its way', async () => {
  await recorder().startRecording(true);
  const { recorder: writer, inputs } = running.capture;
  Object.assign(inputs!, { behindMs: () => 500 });
  recorder().pauseRecording();
  expect(writer!.state).toBe('recording');
  await vi.waitFor(() => expect(writer!.state).toBe('paused'));
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId, patience).toBeDefined();
});
