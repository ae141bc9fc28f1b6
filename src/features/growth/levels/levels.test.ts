/*
 * Checks the rules behind the level rewards: which rewards a level lists and in what order, when a
 * claim is open, how the days to a level are estimated, and how money is written. The fixtures
 * hold only the fields that the functions read and are cast to the full types. A function that
 * starts to read another field therefore needs that field added here, as the compiler won't report
 * it.
 */
import { expect, test } from 'vitest';
import type { GrowthHome } from '../home.ts';
import { canClaim, type LevelRewardItem, levelRewardItems } from './levelRewardItems.ts';
import { rewardValue } from './rewardLook.ts';
import { unlockEstimate } from './unlockEstimate.ts';

const reward = (reward_id: string) => ({ reward_id });
const binding = (reward_id: string, display_order: number, more: object = {}) => ({
  level: 2,
  reward_id,
  display_order,
  active: true,
  ...more,
});

test('lists earned rewards first, then the other rewards of the level, without duplicates', () => {
  // Two claims for the same reward must both stay, because duplicates are only removed between
  // claims and bindings.
  const claims = ['one', 'two'].map((id) => ({
    reward_claim_id: id,
    level: 2,
    reward: reward('boat'),
  }));
  const claimOf = (reward_claim_id: string, level: number, gift: string, status = 'claimable') => ({
    reward_claim_id,
    level,
    reward: reward(gift),
    status,
  });
  // Level 2 comes first because `home` uses `levels[0]` as the user's current level.
  const levels = [2, 3].map((level) => ({ level, active: true }));
  const home = {
    level: { current: levels[0] },
    levels,
    // Level 9 has been abolished.
    rewards: [
      ...claims,
      claimOf('three', 3, 'star'),
      claimOf('nine', 9, 'kite'),
      claimOf('on its way', 9, 'book', 'pending_fulfillment'),
    ],
    level_rewards: [
      binding('star', 3),
      binding('moon', 1),
      binding('boat', 2),
      binding('lost', 0),
      binding('sun', 0, { active: false }),
    ],
    reward_catalog: ['boat', 'moon', 'star', 'sun'].map(reward),
  } as unknown as GrowthHome;
  // The claims of level 9 move to level 2, the current level, as 9 isn't active. The bindings then
  // run by `display_order`: `lost` isn't in the catalog, `moon` is added, `boat` is already listed
  // through its claims, and `star` is added because its claim belongs to level 3. `sun` is
  // inactive.
  const items = levelRewardItems(home, 2);
  expect(items.map((item) => item.claim?.reward_claim_id ?? item.reward.reward_id)).toEqual([
    'one',
    'two',
    'nine',
    'on its way',
    'moon',
    'star',
  ]);
  // Level 3 isn't the current level, so it gets only its own claim and none from level 9.
  expect(levelRewardItems(home, 3)).toHaveLength(1);
});

// A claim without a deadline stays open: the missing date parses to NaN, and no comparison with
// NaN is true.
test.each([
  ['claimable', undefined, true],
  ['claimable', '2999-01-01T00:00:00Z', true],
  ['claimable', '2020-01-01T00:00:00Z', false],
  ['granted', undefined, false],
])(
  'a reward with status %s and deadline %s can be claimed: %s',
  (status, claim_deadline, expected) => {
    expect(canClaim({ claim: { status, claim_deadline } } as LevelRewardItem)).toBe(expected);
  },
);

/**
 * A fixed time, passed to `unlockEstimate`, keeps the ages of the ledger entries exact.
 */
const now = Date.parse('2026-03-08T00:00:00Z');
// In the first case the loss of 50 is ignored, so 280 / 7 = 40 a day and 90 / 40 = 2.25, rounded
// up to 3 days. That entry is exactly seven days old and still counts; one second more and there
// is no pace, so `days` is undefined.
test.each([
  ['the average of the last seven days', [280, -50], '2026-03-01T00:00:00Z', 90, 3],
  [
    'points with a future date, because the clock of the device is slow',
    [280],
    '2026-03-08T00:05:00Z',
    90,
    3,
  ],
  ['no points in the last seven days', [280], '2026-02-28T23:59:59Z', 90, undefined],
  ['a level that the user has already reached', [280], '2026-03-07T00:00:00Z', -5, 0],
])(
  'estimates the days until a level is reached: %s',
  (_what, earned, created_at, missing, days) => {
    // The user has 100 points and the target is `100 + missing`, so `missing` is the gap, except
    // that -5 is raised to 0.
    const home = {
      level: { total_xp: 100 },
      recent_ledger: earned.map((xp_delta) => ({ xp_delta, created_at })),
    } as unknown as GrowthHome;
    expect(unlockEstimate(home, 100 + missing, now).days).toBe(days);
  },
);

test.each([
  [{ amount_cents: 500, currency: '' }, '5'],
  [{ amount_cents: 1250, currency: 'EUR' }, '12.5'],
  [{ amount_cents: 500, currency: 'shells' }, '5 shells'],
])(
  "formats money in its currency, or with the currency's name if it is unknown: %j",
  (amount, told) => {
    // `shells` isn't a well-formed currency code, so formatting throws and the plain text is used.
    // The check looks for a part of the result because the symbol depends on the locale.
    const specification = { kind: 'manual_cash', fulfillment_note: '', ...amount } as const;
    expect(rewardValue(specification)).toContain(told);
  },
);
