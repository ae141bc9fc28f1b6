import { expect, test, vi } from 'vitest';
import { registerHooks } from '#transport/hooks.ts';
import { startUploadRecoveries, stopUploadRecoveries } from './uploadRecoveries.ts';

test('unfinished uploads go on after a sign-in, but not when the user has left meanwhile', async () => {
  const recoveries = {
    activateRecordingUploadRecoveries: vi.fn(async () => {}),
    deactivateRecordingUploadRecoveries: vi.fn(async () => {}),
    deleteRecordingsOf: vi.fn(async () => {}),
  };
  const loadRecordingRecoveries = vi
    .fn(async () => recoveries)
    .mockRejectedValueOnce(new Error('missing chunk'));
  registerHooks({ loadRecordingRecoveries });
  const { activateRecordingUploadRecoveries: activate } = recoveries;
  const settled = () => new Promise((resolve) => setTimeout(resolve));

  startUploadRecoveries(7);
  await settled();
  startUploadRecoveries(7);
  await stopUploadRecoveries();
  await settled();
  expect(loadRecordingRecoveries).toHaveBeenCalledTimes(2);
  expect(activate).not.toHaveBeenCalled();

  startUploadRecoveries(8);
  await settled();
  expect(activate.mock.calls).toEqual([[8]]);
  await stopUploadRecoveries();
  expect(recoveries.deactivateRecordingUploadRecoveries).toHaveBeenCalledOnce();
});
