/*
 * Builds complete growth records for the demos from the few fields that matter in each case. The
 * builders for tasks, rewards, claims and ledger entries spread the caller's fields last, so these
 * replace the defaults. Claims and ledger entries share one program id and version, which keeps
 * them in the same program. Times are ISO strings taken from the clock at the moment of the call.
 */
import type { GrowthHome } from '#features/growth/home.ts';
import type { GrowthLedgerEntryRecord } from '#models/growth/ledgerEntry.ts';
import type { GrowthRewardRecord, RewardClaimRecord } from '#models/growth/rewardClaim.ts';
import type { GrowthTaskProgressRecord } from '#models/growth/task.ts';

export const sampleProgram = { program_id: 'demo-program', program_version: 7 };

const hourMs = 60 * 60 * 1000;

/**
 * A negative number gives a time in the future: hoursAgo(-24) is this time tomorrow.
 */
export const hoursAgo = (hours: number): string =>
  new Date(Date.now() - hours * hourMs).toISOString();

type Level = GrowthHome['levels'][number];

/**
 * The level number comes from the position, not from required_xp, so pass the rows from the lowest
 * level to the highest. The first row becomes level 1.
 */
export const sampleLevels = (
  rows: [name: string, required_xp: number, description: string][],
): Level[] =>
  rows.map(([name, required_xp, description], index) => ({
    level: index + 1,
    name,
    required_xp,
    description,
    active: true,
  }));

type Task = GrowthTaskProgressRecord['task'];
type Named = 'task_id' | 'kind' | 'name' | 'target_count' | 'xp_reward';

/**
 * The target_count of the task is copied to the progress, so both agree unless progress sets its
 * own. A field passed explicitly as undefined also replaces its default.
 */
export const sampleTask = (
  task: Pick<Task, Named> & Partial<Task>,
  progress: Partial<Omit<GrowthTaskProgressRecord, 'task'>> = {},
): GrowthTaskProgressRecord => ({
  task: {
    period: 'daily',
    description: '',
    daily_xp_cap: 0,
    min_level: 1,
    start_at: undefined,
    end_at: undefined,
    active: true,
    sort_order: 0,
    tiers: [],
    condition: { kind: 'none' },
    version: 1,
    ...task,
  },
  period_start_at: undefined,
  period_end_at: undefined,
  current_count: 0,
  target_count: task.target_count,
  earned_xp: 0,
  status: 'in_progress',
  capped: false,
  ...progress,
});

/**
 * Numbers the tiers from 1 in the order given: sampleTiers([3, 30], [7, 70]) makes tier 1 for 3
 * and tier 2 for 7.
 */
export const sampleTiers = (...tiers: [target_count: number, xp_reward: number][]) =>
  tiers.map(([target_count, xp_reward], index) => ({ tier: index + 1, target_count, xp_reward }));

/**
 * The type repeats the kind of the specification, except that the kind 'none' becomes the type
 * 'unspecified'.
 */
export const sampleReward = (
  reward: Pick<GrowthRewardRecord, 'reward_id' | 'name' | 'description' | 'specification'>,
): GrowthRewardRecord => ({
  type: reward.specification.kind === 'none' ? 'unspecified' : reward.specification.kind,
  quantity: 1,
  claim_deadline: undefined,
  ...reward,
});

export const sampleClaim = (
  claim: Pick<RewardClaimRecord, 'reward_claim_id' | 'reward' | 'level' | 'status'> &
    Partial<RewardClaimRecord>,
): RewardClaimRecord => ({
  ...sampleProgram,
  claimable_at: undefined,
  claim_deadline: undefined,
  granted_at: undefined,
  failure_code: undefined,
  user_id: undefined,
  reward_version: 1,
  ...claim,
});

/**
 * The binding_id depends on reward_id alone, so the level does not make it different.
 */
export const sampleBinding = (
  reward_id: string,
  level: number,
  display_order: number,
): GrowthHome['level_rewards'][number] => ({
  binding_id: `binding-${reward_id}`,
  level,
  reward_id,
  display_order,
  claim_required: true,
  claim_window_days: 30,
  active: true,
  version: 1,
});

/**
 * Nothing here adds up XP. The caller must pass a total_xp that fits xp_delta and the other
 * entries.
 */
export const sampleLedgerEntry = (
  entry: Pick<GrowthLedgerEntryRecord, 'entry_id' | 'xp_delta' | 'total_xp' | 'event_id'> &
    Partial<GrowthLedgerEntryRecord>,
): GrowthLedgerEntryRecord => ({
  ...sampleProgram,
  source: 'task',
  task_id: undefined,
  adjustment: false,
  created_at: new Date().toISOString(),
  user_id: undefined,
  ...entry,
});

const referralCode = 'VORLANEDEMO1';

/**
 * The counts are independent of the records, which stay empty even when registered_count is above
 * zero.
 */
export const sampleReferral = (
  counts: Pick<GrowthHome['referral'], 'registered_count' | 'qualified_count' | 'earned_xp'>,
): GrowthHome['referral'] => ({
  referral_code: referralCode,
  referral_url: `/invite?referral_code=${referralCode}`,
  ...counts,
  records: [],
  app_download_confirmation_available: true,
});
