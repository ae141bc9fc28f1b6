/*
 * Sends JSON through the schema parser and then through `mapGrowthHome`, so the input has the form
 * of a real reply. Gaps in optional parts become undefined or a fallback value, while a missing
 * required part throws.
 */
import { expect, test } from 'vitest';
import { fromJson } from '#schema/runtime.ts';
import { GetGrowthHomeResponseSchema } from '#schema/vorlane/growth/v1/home_pb.ts';
import { mapGrowthHome } from './home.ts';

const level = { current: { level: 1, name: 'Listener' } };
const read = (home?: object) =>
  mapGrowthHome(fromJson(GetGrowthHomeResponseSchema, { home }, { lenient: true }));

test('leaves out missing fields and unknown enum values', () => {
  const home = read({
    level,
    referral: {},
    tasks: [{ task: { taskId: 't', kind: 99 }, status: 99 }],
    rewards: [{ rewardClaimId: 'c', reward: {}, status: 99 }],
    recentLedger: [{ entryId: 'e', xpDelta: '-15', createdAt: '2024-01-02T03:04:05Z' }],
  });
  expect(home.level.next).toBeUndefined();
  expect(home.tasks[0]).toMatchObject({ status: undefined, task: { kind: undefined } });
  expect(home.rewards[0]).toMatchObject({ status: undefined, reward: { type: 'unspecified' } });
  // The points arrive as a string and leave as a number, and the time gains milliseconds.
  expect(home.recent_ledger[0]).toMatchObject({
    xp_delta: -15,
    task_id: undefined,
    user_id: undefined,
    created_at: '2024-01-02T03:04:05.000Z',
  });
});

// Both cases expect the same message, because the mapper uses one label for the home and for its
// referral part.
test.each([
  ['a response without a growth home', undefined],
  ['a growth home without referral data', { level }],
])('rejects %s', (_what, home) => {
  expect(() => read(home)).toThrow('Invalid API response: growth home is required');
});
