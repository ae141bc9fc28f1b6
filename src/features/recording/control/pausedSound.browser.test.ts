import { service } from '#base/testing/service.ts';
import { expect, test, vi } from 'vitest';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { running } from '#features/recorder/running.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import type { SegmentedRecordingCapture } from '#features/upload/segmented/capture.ts';
import { registerRecorderSteps } from '#features/recorder/steps.ts';
import { recorderSteps } from '../recorderSteps.ts';

registerRecorderSteps(async () => recorderSteps);

const recorder = useRecorderStore.getState;

test.each([
  ['is paused', () => recorder().pauseRecording()],
  ['is about to lose its page', () => window.dispatchEvent(new Event('beforeunload'))],
])('all that was said is on the device when a recording %s', async (_, end) => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  await recorder().startRecording(true);
  const { recorder: writer, segmented } = running.capture;
  const { primary } = segmented as SegmentedRecordingCapture;
  await expect.poll(() => primary.sequence).toBeGreaterThan(1);
  const handOver = vi.spyOn(writer as MediaRecorder, 'requestData');
  const { sequence } = primary;
  end();
  // Not only with the next second.
  expect(handOver).toHaveBeenCalledOnce();
  await expect.poll(() => primary.sequence).toBeGreaterThan(sequence);
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});

test('a pause waits for the sound of the device that is still on its way', async () => {
  await recorder().startRecording(true);
  const { recorder: writer, inputs } = running.capture;
  Object.assign(inputs!, { behindMs: () => 500 });
  recorder().pauseRecording();
  expect(writer!.state).toBe('recording');
  await expect.poll(() => writer!.state).toBe('paused');
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});
