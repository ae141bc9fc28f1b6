/*
 * Runs the polling loop of the history store against scripted answers, with fake timers in place
 * of its delays. A test tracks a task, moves the clock on until the stage changes, and then counts
 * the requests to prove that the loop has ended.
 */
import { service } from '#base/testing/service.ts';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { resetSession } from '#transport/session/generation.ts';
import { trackVoiceprintHistory, useVoiceprintHistoryStore } from './historyStore.ts';
import type { VoiceprintHistoryReconciliation } from '#models/speakers/voiceprintHistory.ts';

const task = { reconciliation_id: 'r', stage: 'queued' } as VoiceprintHistoryReconciliation;
const address = 'GET /voiceprint-history-reconciliations/r';
const stage = () => useVoiceprintHistoryStore.getState().tasks.r?.stage;
const answer = (word: string) => ({
  status: 200,
  body: {
    reconciliation: {
      reconciliationId: 'r',
      featureId: 'f',
      stage: `VOICEPRINT_HISTORY_RECONCILIATION_STAGE_${word}`,
    },
  },
});

beforeEach(async () => {
  resetSession();
  await service.reset();
  // Only these two functions are faked, so the clock moves just when a test advances it, while
  // dates stay real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
});
afterEach(() => vi.useRealTimers());

test('follows an update to its end despite a failed request, and hides it after the user has closed the notice', async () => {
  await service.script(address, { status: 400 });
  await service.script(address, answer('SCANNING'));
  await service.script(address, answer('COMPLETED'));
  trackVoiceprintHistory(task);
  // The task is already in `tasks`, so this call must not start a second loop or list the id
  // twice.
  trackVoiceprintHistory(task);
  const { dismiss } = useVoiceprintHistoryStore.getState();
  const later = () => vi.advanceTimersByTimeAsync(500).then(stage);
  await expect.poll(later).toBe('scanning');
  // Takes the id out of `order` but leaves the task in `tasks`. Polling therefore goes on, and
  // tracking the task again doesn't bring the notice back.
  dismiss('r');
  trackVoiceprintHistory(task);
  await expect.poll(later).toBe('completed');
  await vi.advanceTimersByTimeAsync(60_000);
  // One failed request and two answers. The extra minute would have brought a fourth request if
  // the loop were still running.
  expect(await service.requests()).toHaveLength(3);
  expect(useVoiceprintHistoryStore.getState().order).toEqual([]);
});

test("stops polling if the service doesn't know the update any more", async () => {
  await service.script(address, { status: 404 }, 9);
  trackVoiceprintHistory(task);
  // The stage is "queued" right after tracking, so undefined means that the 404 has removed the
  // task.
  await expect.poll(() => vi.advanceTimersByTimeAsync(500).then(stage)).toBeUndefined();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await service.requests()).toHaveLength(1);
});
