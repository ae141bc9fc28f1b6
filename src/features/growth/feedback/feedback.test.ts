/*
 * Tests how the claims of a feedback record and of the growth home are merged, and how polling
 * spaces its requests. The polling test runs on fake timers and moves the time itself, so each
 * expected count depends on where the steps before it have left the timer.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { GrowthHome } from '../home.ts';
import { feedbackRewards } from './feedbackRewards.ts';
import { pollFeedback } from './pollFeedback.ts';
import type { GrowthFeedbackRecord } from './records.ts';

const claim = (id: string, level: number, status: string, more: object = {}) => ({
  reward_claim_id: id,
  level,
  status,
  reward: { reward_id: `reward-${level}` },
  program_id: 'growth',
  program_version: 1,
  ...more,
});
/**
 * Levels 3 and 4 give their rewards automatically, and the reward of level 5 has to be claimed.
 */
const home = {
  program_id: 'growth',
  program_version: 1,
  level_rewards: [3, 4, 5].map((level) => ({
    level,
    reward_id: `reward-${level}`,
    active: true,
    claim_required: level === 5,
  })),
  rewards: [
    claim('of an earlier level', 2, 'granted'),
    claim('third', 3, 'granted'),
    claim('fourth', 4, 'fulfilled'),
    claim('told', 5, 'claimable'),
    claim('of another programme', 4, 'granted', { program_version: 2 }),
  ],
} as unknown as GrowthHome;
/**
 * This record still has "told" as processing, while the home above already has it as claimable.
 */
const feedback = {
  level_before: 2,
  level_after: 4,
  new_claims: [claim('told', 5, 'processing'), claim('only told', 4, 'claimable')],
} as unknown as GrowthFeedbackRecord;

test('after a rise by two levels, lists the rewards of both with their current status', () => {
  const idsOf = (known?: GrowthHome) =>
    Object.values(feedbackRewards(feedback, known)).map((claims) =>
      claims.map(({ reward_claim_id }) => reward_claim_id),
    );
  expect(idsOf(home)).toEqual([['third', 'fourth'], ['told']]);
  // Without a home, no claim counts as automatic. So "only told" turns up as claimable, and "told"
  // drops out because it is still processing.
  expect(idsOf()).toEqual([[], ['only told']]);
});

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('polls every 15 seconds, less often after errors, and never while nothing may be shown', async () => {
  let isQuiet = true;
  const fetchUnread = vi.fn(async () => [feedback]);
  const take = vi.fn();
  const stop = pollFeedback({ fetchUnread, take, mayShow: () => isQuiet });
  const asked = async (seconds: number) => {
    fetchUnread.mockClear();
    await vi.advanceTimersByTimeAsync(seconds * 1000);
    return fetchUnread.mock.calls.length;
  };
  expect(await asked(1.4)).toBe(0);
  expect(await asked(0.1)).toBe(1);
  expect(take).toHaveBeenCalledWith([feedback]);

  // Two failures stretch the pause from 15 to 30 and then to 60 seconds. The empty answer after
  // that resets it to 15.
  fetchUnread.mockRejectedValue(new Error('offline'));
  expect(await asked(15)).toBe(1);
  expect(await asked(30)).toBe(1);
  fetchUnread.mockResolvedValue([]);
  expect(await asked(59)).toBe(0);
  expect(await asked(1)).toBe(1);

  isQuiet = false;
  expect(await asked(45)).toBe(0);
  isQuiet = true;
  expect(await asked(15)).toBe(1);

  take.mockClear();
  // Showing becomes forbidden during the request, so the loaded message must not reach `take`.
  fetchUnread.mockImplementation(async () => {
    isQuiet = false;
    return [feedback];
  });
  expect(await asked(15)).toBe(1);
  expect(take).not.toHaveBeenCalled();
  stop();
  isQuiet = true;
  expect(await asked(120)).toBe(0);
});
