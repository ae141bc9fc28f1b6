/*
 * Ends recordings in the browser with a full disk, a slow upload and a refusing service, and
 * checks that they still become moments. Before each test the service is reset and a user signs
 * in; record() then captures at least two seconds, and the test stops the take and polls the
 * recorder store. Failures and delays come from spies on the prototypes of the piece upload, or
 * from scripted answers of the service.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test, vi } from 'vitest';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { registerRecorderSteps } from '#features/recorder/steps.ts';
import '#features/upload/recording/recoveries.ts';
import { SegmentedRecordingFinish } from '#features/upload/pieces/capture/captureFinish.ts';
import { SegmentedRecordingCapture } from '#features/upload/pieces/capture/segmentedCapture.ts';
import { recorderSteps } from '../recorderSteps.ts';

registerRecorderSteps(async () => recorderSteps);

const recorder = useRecorderStore.getState;

async function record(): Promise<void> {
  await recorder().startRecording(true);
  await expect.poll(() => recorder().activeMomentId).toBeDefined();
  await expect.poll(() => recorder().elapsed).toBeGreaterThanOrEqual(2);
}

beforeEach(async () => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
});

test('a recording that finds the disk full at its end is saved all the same', async () => {
  await record();
  const full = new DOMException('The disk is full', 'QuotaExceededError');
  // Only the first call fails. saveWithRoom() then waits for the live session and runs save()
  // again, which reaches the real setTarget().
  vi.spyOn(SegmentedRecordingCapture.prototype, 'setTarget').mockRejectedValueOnce(full);
  recorder().stopRecording();
  await expect
    .poll(() => recorder().lastSavedMomentId ?? recorder().finishError)
    .toBeTypeOf('number');
});

test('a recording is shown as being sent until the slowest has arrived', async () => {
  const { complete } = SegmentedRecordingFinish.prototype;
  let goOn!: () => void;
  const held = new Promise<void>((resolve) => (goOn = resolve));
  // Holds back the first recording only; the second one gets the real method and overtakes it.
  vi.spyOn(SegmentedRecordingFinish.prototype, 'complete').mockImplementationOnce(async function (
    this: SegmentedRecordingFinish,
    signal,
  ) {
    await held;
    return complete.call(this, signal);
  });
  await record();
  recorder().stopRecording();
  await expect.poll(() => recorder().finishStage).toBe('uploading');
  await record();
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeTypeOf('number');
  // Two saves were under way and one is left, so saveByUpload() hasn't cleared the stage. It does
  // so when the count reaches 0.
  expect(recorder().finishStage).toBe('uploading');
  goOn();
  await expect.poll(() => recorder().finishStage).toBeUndefined();
});

test('a recording whose pieces the service refuses is sent whole, and nobody is asked', async () => {
  const refusal = { code: 'RECORDING_UPLOAD_CONFLICT', retry: { retryable: false } };
  // With the pieces refused for good, save() is left with sendWholeFile().
  await service.script('POST /recording-uploads', { status: 409, body: refusal }, 99);
  await record();
  recorder().stopRecording();
  await expect
    .poll(() => recorder().lastSavedMomentId ?? recorder().finishError)
    .toBeTypeOf('number');
});
