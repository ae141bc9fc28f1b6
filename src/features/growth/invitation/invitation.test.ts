/*
 * Checks which tasks count as open invitations, when an offer fits in one sentence, and how
 * invitation links are built or refused. A fixed time and a factory for task records keep the
 * cases short.
 */
import { expect, test } from 'vitest';
import type { GrowthTaskProgressRecord } from '#models/growth/task.ts';
import { activeReferralTasks, buildReferralUrl, singleReferralOffer } from './invitation.ts';

/**
 * Passed in explicitly, so the results don't depend on the clock of the machine.
 */
const now = Date.parse('2026-03-05T12:00:00Z');

/**
 * Builds a record that passes all checks, and the arguments override single fields. The merge is
 * shallow, so a new `condition` replaces the whole object.
 */
const referral = (task: object = {}, progress: object = {}) =>
  ({
    status: 'in_progress',
    ...progress,
    task: {
      kind: 'referral_qualified',
      active: true,
      target_count: 1,
      xp_reward: 50,
      tiers: [],
      condition: { kind: 'referral', recipient: 'both', trigger: 'first_valid_moment' },
      ...task,
    },
  }) as unknown as GrowthTaskProgressRecord;

test('returns only the referral tasks that can earn points now', () => {
  // Starts exactly now and ends a second later. Together with the task below that ends exactly
  // now, this pins the window: the start is included, the end is not.
  const open = referral({ start_at: '2026-03-05T12:00:00Z', end_at: '2026-03-05T12:00:01Z' });
  const tasks = [
    referral({ kind: 'valid_moment' }),
    referral({ active: false }),
    referral({}, { status: 'expired' }),
    referral({ start_at: '2026-03-05T12:00:01Z' }),
    referral({ end_at: '2026-03-05T12:00:00Z' }),
    open,
  ];
  expect(activeReferralTasks({ tasks }, now)).toEqual([open]);
});

// Each case after the first breaks one requirement of the summary.
test.each([
  ['one simple task', [referral()], { xp: 50, recipient: 'both', trigger: 'first_valid_moment' }],
  ['two tasks', [referral(), referral()], undefined],
  ['steps', [referral({ tiers: [{ tier: 1 }] })], undefined],
  ['more than one friend', [referral({ target_count: 2 })], undefined],
  ['nothing to earn', [referral({ xp_reward: 0 })], undefined],
  ['another condition', [referral({ condition: { kind: 'none' } })], undefined],
])('summarizes an offer only if it is one simple task: %s', (_what, tasks, offer) => {
  expect(singleReferralOffer(tasks)).toEqual(offer);
});

// Covers a relative link that is resolved against the origin, a trimmed code that replaces an old
// one, and an empty code that leaves the link unchanged.
test.each([
  [
    '/invite?from=a&referral_code=OLD',
    ' NEW ',
    'https://site.example/invite?from=a&referral_code=NEW',
  ],
  ['https://other.example/x', '', 'https://other.example/x'],
])('builds an invitation link from %s and the code %j', (url, code, link) => {
  expect(buildReferralUrl(url, 'https://site.example', code)).toBe(link);
});

// A blank link needs its own check, because an empty string would resolve to the origin itself.
test.each([
  [' ', 'Missing referral URL'],
  ['https://sam@other.example/', 'Invalid referral URL'],
  ['javascript:alert(1)', 'Invalid referral URL'],
])('rejects %j as an invitation link', (url, reason) => {
  expect(() => buildReferralUrl(url, 'https://site.example', 'A')).toThrow(reason);
});
