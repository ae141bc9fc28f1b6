import { service } from '#base/testing/service.ts';
import { expect, test, vi } from 'vitest';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { registerRecorderSteps } from '#features/recorder/steps.ts';
import { SegmentedRecordingCapture } from '#features/upload/segmented/capture/segmentedCapture.ts';
import { recorderSteps } from '../recorderSteps.ts';

registerRecorderSteps(async () => recorderSteps);

const recorder = useRecorderStore.getState;

test('a recording that finds the disk full at its end is saved all the same', async () => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  await recorder().startRecording(true);
  await expect.poll(() => recorder().activeMomentId).toBeDefined();
  await expect.poll(() => recorder().elapsed).toBeGreaterThanOrEqual(2);
  const full = new DOMException('The disk is full', 'QuotaExceededError');
  vi.spyOn(SegmentedRecordingCapture.prototype, 'setTarget').mockRejectedValueOnce(full);
  recorder().stopRecording();
  await expect
    .poll(() => recorder().lastSavedMomentId ?? recorder().finishError)
    .toBeTypeOf('number');
});
