/*
 * Checks how a settlement is read from the JSON form of a server response, including the tasks and
 * claims inside it. Each sample passes through the Protobuf schema first, so the mapper gets real
 * messages with default values for omitted fields.
 */
import { expect, test } from 'vitest';
import { fromJson } from '#schema/runtime.ts';
import { RecordExternalShareResponseSchema } from '#schema/vorlane/growth/v1/settlement_pb.ts';
import { mapGrowthSettlement } from './settlement.ts';

const read = (reply: object) =>
  mapGrowthSettlement(fromJson(RecordExternalShareResponseSchema, reply));

test('reads the points and rewards for an action, without the notes for administrators', () => {
  // Without a `type`, the reward must come out as `unspecified` instead of failing. Protobuf
  // writes 64-bit numbers as strings in JSON.
  const reward = { rewardId: 'r', manualCash: { amountCents: '500', currency: 'EUR' } };
  const task = { taskId: 't', kind: 'GROWTH_TASK_KIND_EXTERNAL_SHARE', xpReward: '10' };
  const settlement = {
    xpEarned: '10',
    levelAfter: 2,
    tasks: [{ task: { ...task, externalShare: { channel: 'link', maxCount: 3 } } }],
    newClaims: [{ rewardClaimId: 'c', reward, status: 'REWARD_CLAIM_STATUS_CLAIMABLE' }],
  };
  // Compares just the fields listed here, so other fields of the record may change freely.
  expect(read({ settlement })).toMatchObject({
    xp_earned: 10,
    level_after: 2,
    tasks: [{ task: { kind: 'external_share', condition: { max_count: 3 } } }],
    new_claims: [
      {
        status: 'claimable',
        user_id: undefined,
        reward: { type: 'unspecified', specification: { amount_cents: 500, fulfillment_note: '' } },
      },
    ],
  });
});

test.each([
  ['an empty response', {}, 'growth settlement is required'],
  ['a task without data', { settlement: { tasks: [{}] } }, 'growth task is required'],
  [
    'a claim without a reward',
    { settlement: { newClaims: [{}] } },
    'public growth reward is required',
  ],
  [
    'a number beyond the safe integers',
    { settlement: { xpEarned: '9007199254740992' } },
    'earned XP',
  ],
])('refuses %s', (_what, reply, reason) => {
  // `toThrow` looks for the reason within the message. The last number is 2 ** 53, one more than
  // the largest safe integer.
  expect(() => read(reply)).toThrow(reason);
});
