import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { registerAppCallbacks } from '#transport/appCallbacks.ts';
import { resetSession } from '#transport/session/generation.ts';
import { startUploadRecoveries, stopUploadRecoveries } from './uploadRecoveries.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('unfinished uploads go on once for each sign-in, however late what sends them can be fetched', async () => {
  const activate = vi.fn(async () => {});
  const deactivate = vi.fn(async () => {});
  const recoveries = {
    activateRecordingUploadRecoveries: activate,
    deactivateRecordingUploadRecoveries: deactivate,
    deleteRecordingsOf: async () => {},
  };
  const loadRecordingRecoveries = vi.fn(async () => recoveries);
  registerAppCallbacks({ loadRecordingRecoveries });

  loadRecordingRecoveries.mockRejectedValue(new Error('missing chunk'));
  startUploadRecoveries(7);
  await vi.advanceTimersByTimeAsync(10_000);
  resetSession();
  startUploadRecoveries(8);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(activate).not.toHaveBeenCalled();

  loadRecordingRecoveries.mockResolvedValue(recoveries);
  await vi.advanceTimersByTimeAsync(600_000);
  expect(activate.mock.calls).toEqual([[8]]);

  // Whoever has left by the time it is there sends nothing.
  startUploadRecoveries(7);
  resetSession();
  await vi.advanceTimersByTimeAsync(0);
  expect(activate.mock.calls).toEqual([[8]]);

  await stopUploadRecoveries();
  expect(deactivate).toHaveBeenCalledOnce();
  resetSession();
  startUploadRecoveries(8);
  await vi.advanceTimersByTimeAsync(0);
  expect(activate.mock.calls).toEqual([[8], [8]]);
});
