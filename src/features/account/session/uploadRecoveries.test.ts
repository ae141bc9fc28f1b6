/*
 * Runs the upload recoveries with fake timers and a replaceable loader, to show which user gets
 * activated when loading fails, ends late or crosses a session reset. The steps build on each
 * other, because the module keeps its loaded code and the mock keeps its calls.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { registerAppCallbacks } from '#transport/appCallbacks.ts';
import { resetSession } from '#transport/session/generation.ts';
import { startUploadRecoveries, stopUploadRecoveries } from './uploadRecoveries.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('resumes unfinished uploads once per sign-in, even if the code for uploads loads late', async () => {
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

  // Waits far longer than the 30 seconds between attempts. User 7's start belongs to a session
  // that was reset, so only user 8 is activated.
  loadRecordingRecoveries.mockResolvedValue(recoveries);
  await vi.advanceTimersByTimeAsync(600_000);
  expect(activate.mock.calls).toEqual([[8]]);

  // If the user signs out while the code loads, no upload may start.
  startUploadRecoveries(7);
  resetSession();
  // Advancing by 0 still lets pending promises settle, so the load ends here, after the reset.
  await vi.advanceTimersByTimeAsync(0);
  expect(activate.mock.calls).toEqual([[8]]);

  await stopUploadRecoveries();
  expect(deactivate).toHaveBeenCalledOnce();
  // A new session of the same user activates again, hence the second 8.
  resetSession();
  startUploadRecoveries(8);
  await vi.advanceTimersByTimeAsync(0);
  expect(activate.mock.calls).toEqual([[8], [8]]);
});
