/*
 * Builds the growth data of a sample user and works out what a check-in changes in it. Levels,
 * tasks and rewards are fixed lists, while claims and ledger entries are made on each build, so
 * that their times count back from now. Base XP passes through one multiplier both in the ledger
 * and at a check-in, which keeps the balances consistent. `checkIn` takes a home and returns a new
 * one, with the level, the task and the ledger brought up to date together.
 */
import type { GrowthHome } from '#features/growth/home.ts';
import type { GrowthRewardRecord } from '#models/growth/rewardClaim.ts';
import {
  hoursAgo,
  sampleBinding,
  sampleClaim,
  sampleLedgerEntry,
  sampleLevels,
  sampleProgram,
  sampleReferral,
  sampleReward,
  sampleTask,
  sampleTiers,
} from './sampleRecords.ts';

/**
 * Each row gives the name, the XP required and the description. The position sets the level, so
 * index 2 is level 3. The XP must rise from row to row, as `withXp` divides by the difference
 * between two neighbours.
 */
const growthDemoLevels = sampleLevels([
  ['初识记录者', 0, '留下第一份记录'],
  ['日常记录者', 100, '让记录成为习惯'],
  ['灵感收集者', 300, '不放过每个好想法'],
  ['信息整理者', 700, '把碎片理成脉络'],
  ['知识沉淀者', 1300, '让记录变成知识'],
  ['洞察探索者', 2200, '从记录里看见趋势'],
  ['高效思考者', 4000, '想得清，做得快'],
  ['知识构建者', 7000, '搭起自己的知识体系'],
  ['深度洞察者', 12_000, '看见别人看不见的'],
  ['认知领航者', 30_000, '为别人指明方向'],
]);

/**
 * The first argument describes the task and the second the user's progress, which is left out for
 * the check-in that hasn't happened yet. Earned XP has to match the count and the tiers: 2 records
 * give 15 + 10 = 25, 5 days in a row have passed only the tier of 3 days and give 20, and 2
 * referrals at 100 give 200. The one-time tasks at the end get the sort orders 20 to 22, between
 * the streak and the referral.
 */
const tasks = [
  sampleTask({
    task_id: 'gc-checkin',
    kind: 'daily_check_in',
    name: '每日签到',
    description: '每天签到一次',
    target_count: 1,
    xp_reward: 10,
    daily_xp_cap: 10,
    sort_order: 1,
  }),
  sampleTask(
    {
      task_id: 'gc-moment',
      kind: 'valid_moment',
      name: '有效记录',
      description: '录制不少于 3 分钟并生成纪要',
      target_count: 3,
      xp_reward: 15,
      daily_xp_cap: 35,
      sort_order: 2,
      tiers: sampleTiers([1, 15], [2, 10], [3, 10]),
      condition: { kind: 'valid_moment', min_duration_seconds: 180, require_summary: true },
    },
    { current_count: 2, earned_xp: 25 },
  ),
  sampleTask(
    {
      task_id: 'gc-share',
      kind: 'external_share',
      name: '有效分享',
      description: '把纪要分享给好友并被打开',
      target_count: 3,
      xp_reward: 15,
      daily_xp_cap: 25,
      sort_order: 3,
      tiers: sampleTiers([1, 15], [2, 5], [3, 5]),
      condition: { kind: 'external_share', channel: 'any', max_count: 3 },
    },
    { current_count: 1, earned_xp: 15 },
  ),
  sampleTask(
    {
      task_id: 'gc-moments-50',
      kind: 'valid_moment',
      period: 'lifetime',
      name: '累计 50 份记录',
      description: '记录越多，回顾越有价值',
      target_count: 50,
      xp_reward: 150,
      sort_order: 10,
    },
    { current_count: 23 },
  ),
  sampleTask(
    {
      task_id: 'gc-streak',
      kind: 'streak_active',
      period: 'lifetime',
      name: '连续签到',
      description: '连续 3 天 +20，连续 7 天 +50',
      target_count: 7,
      xp_reward: 50,
      sort_order: 11,
      tiers: sampleTiers([3, 20], [7, 50]),
      condition: { kind: 'streak', target_days: 7 },
    },
    { current_count: 5, earned_xp: 20 },
  ),
  sampleTask(
    {
      task_id: 'gc-referral',
      kind: 'referral_qualified',
      period: 'lifetime',
      name: '邀请好友',
      description: '好友完成首份记录即到账',
      target_count: 1,
      xp_reward: 100,
      sort_order: 30,
      condition: { kind: 'referral', trigger: 'first_valid_moment', recipient: 'both' },
    },
    { current_count: 2, earned_xp: 200 },
  ),
  ...(
    [
      ['gc-first-moment', 'valid_moment', '完成首份记录', 30],
      ['gc-first-transcribe', 'valid_moment', '首次实时转写', 20],
      ['gc-first-share', 'external_share', '首次分享纪要', 30],
    ] as const
  ).map(([task_id, kind, name, xp_reward], index) =>
    sampleTask(
      {
        task_id,
        kind,
        period: 'once',
        name,
        target_count: 1,
        xp_reward,
        sort_order: 20 + index,
      },
      { current_count: 1, earned_xp: xp_reward, status: 'completed' },
    ),
  ),
];

/**
 * `as const` keeps `kind` as a literal type, which the `satisfies` check below needs.
 */
const theme = (theme_id: string) =>
  ({ kind: 'theme_grant', theme_id, expires_at: undefined }) as const;

/**
 * A level may occur more than once, as 7 and 10 do, or not at all. Reward ids come from the
 * position, `gc-rw-1` for the first row, so a row inserted in the middle renumbers those after it,
 * and the claim ids built from them.
 */
const rewards = (
  [
    [1, '「初识记录者」徽章', '点亮在个人主页', theme('badge-lv1')],
    [2, '专属主页皮肤', '个人主页换装，永久有效', theme('skin-lv2')],
    [5, '「知识沉淀者」徽章', '点亮在个人主页', theme('badge-lv5')],
    [6, '限定主页皮肤', 'Lv.6 专属', theme('skin-lv6')],
    [
      7,
      '现金奖励',
      '实名核验后人工发放',
      { kind: 'manual_cash', amount_cents: 18_800, currency: 'CNY', fulfillment_note: '' },
    ],
    [7, '「高效思考者」徽章', '点亮在个人主页', theme('badge-lv7')],
    [9, '年度限定主题', '全局主题，仅本年度发放', theme('theme-annual')],
    [
      10,
      'Vorlane 实体周边',
      '填写收货地址后寄出',
      { kind: 'manual_physical', item_code: '', fulfillment_note: '' },
    ],
    [10, '「领航者」永久徽章', '最高等级身份标识', theme('badge-lv10')],
  ] satisfies [number, string, string, GrowthRewardRecord['specification']][]
).map(([level, name, description, specification], index) => ({
  level,
  reward: sampleReward({ reward_id: `gc-rw-${index + 1}`, name, description, specification }),
}));

/**
 * Rewards above this level get no claim, and those below it count as already granted.
 */
const claimableLevel = 3;

/**
 * The times are set a day apart and are older for lower levels: level 1 became claimable 144 hours
 * ago and was granted 120 hours ago, level 2 96 and 72 hours ago.
 */
const claimOf = ({ level, reward }: (typeof rewards)[number]) =>
  sampleClaim({
    reward_claim_id: `claim-${reward.reward_id}`,
    reward,
    level,
    ...(level < claimableLevel
      ? {
          status: 'granted',
          claimable_at: hoursAgo(24 * (8 - 2 * level)),
          granted_at: hoursAgo(24 * (7 - 2 * level)),
        }
      : { status: 'claimable', claimable_at: hoursAgo(30) }),
  });

/**
 * In basis points, where 10,000 leaves the XP as it is. 12,500 means 1.25 times.
 */
const multiplier = 12_500;
/**
 * Rounds each amount to whole XP: 10 becomes 12.5 and then 13, and 15 becomes 18.75 and then 19.
 * Rounding a sum instead would give other totals, since two amounts of 10 yield 26 and not 25.
 */
const withMultiplier = (base: number): number => Math.round((base * multiplier) / 10_000);

/** The XP that the sample user has earned, newest first. `hours` is the time since then. */
const earned: [hours: number, base: number, task?: string][] = [
  [0.4, 15, 'gc-share'],
  [0.8, 10, 'gc-moment'],
  [1.2, 15, 'gc-moment'],
  [24, 10, 'gc-checkin'],
  [25, 80],
  [26, 16, 'gc-streak'],
  [48, 10, 'gc-checkin'],
  [72, 10, 'gc-checkin'],
  [73, 40, 'gc-moments-50'],
  [96, 10, 'gc-checkin'],
  [120, 10, 'gc-checkin'],
];

/**
 * Walks from the newest entry back to the oldest, starting with the present balance. An entry
 * without a task is recorded as a referral.
 */
function ledger(total: number) {
  let total_xp = total;
  return earned.map(([hours, base, task_id]) => {
    const xp_delta = withMultiplier(base);
    const entry = sampleLedgerEntry({
      entry_id: `gc-l-${hours}-${base}`,
      event_id: `gc-e-${hours}`,
      xp_delta,
      total_xp,
      source: task_id ? 'task' : 'referral',
      task_id,
      created_at: hoursAgo(hours),
      base_xp_delta: base,
      experience_multiplier_basis_points: multiplier,
    });
    // Must come after the entry is made, because an entry shows the balance that includes its own
    // XP. The first shows 480, the next 480 - 19 = 461, then 461 - 13 = 448.
    total_xp -= xp_delta;
    return entry;
  });
}

/** Returns the growth data of a sample user who has reached level 3. All times are relative to now. */
export function buildGrowthDemoHome(): GrowthHome {
  // The level figures below are written out to fit this total: 700 - 480 = 220 XP to go, and 180
  // of the 400 XP between the two levels is 45%. Change them together.
  const total_xp = 480;
  return {
    ...sampleProgram,
    levels: growthDemoLevels,
    level: {
      current: growthDemoLevels[2]!,
      next: growthDemoLevels[3],
      total_xp,
      xp_to_next: 220,
      progress_percent: 45,
    },
    streak_days: 5,
    checked_in_today: false,
    tasks,
    reward_catalog: rewards.map(({ reward }) => reward),
    level_rewards: rewards.map(({ level, reward }, index) =>
      sampleBinding(reward.reward_id, level, index),
    ),
    rewards: rewards.filter(({ level }) => level <= claimableLevel).map(claimOf),
    recent_ledger: ledger(total_xp),
    referral: sampleReferral({ registered_count: 3, qualified_count: 2, earned_xp: 200 }),
  };
}

/**
 * Adds XP within the present level. `current` and `next` stay as they are even if the total passes
 * the next threshold, and the limits then hold the result at 0 XP to go and 100%.
 */
function withXp({ current, next, total_xp: before }: GrowthHome['level'], xp: number) {
  const total_xp = before + xp;
  // At the highest level there is nothing to divide by, so progress is full.
  if (!next) return { current, next, total_xp, xp_to_next: 0, progress_percent: 100 };
  // The part of the way from this level to the next: (493 - 300) / (700 - 300) = 0.4825, shown as
  // 48.
  const share = (total_xp - current.required_xp) / (next.required_xp - current.required_xp);
  return {
    current,
    next,
    total_xp,
    xp_to_next: Math.max(0, next.required_xp - total_xp),
    progress_percent: Math.min(100, Math.round(share * 100)),
  };
}

const checkInBase = 10;
/**
 * 13 XP after the multiplier. The level, the task and the ledger entry use this same value.
 */
export const checkInXp = withMultiplier(checkInBase);

/** Returns the growth data after today's check-in. */
export function checkIn(home: GrowthHome): GrowthHome {
  // Worked out first, because the new ledger entry records the total after the check-in.
  const level = withXp(home.level, checkInXp);
  // One timestamp for both ids. It also sets them apart from the ids made by `ledger`, which
  // contain hours.
  const now = Date.now();
  const entry = sampleLedgerEntry({
    entry_id: `gc-l-${now}`,
    event_id: `gc-e-${now}`,
    xp_delta: checkInXp,
    total_xp: level.total_xp,
    task_id: 'gc-checkin',
    base_xp_delta: checkInBase,
    experience_multiplier_basis_points: multiplier,
  });
  // Copies what changes and leaves the given home untouched, which matters because built homes
  // share the same `tasks` array. `checked_in_today` isn't read, so call this once a day: a second
  // call would add the XP and a streak day again. The new entry goes first to keep the ledger
  // newest first.
  return {
    ...home,
    level,
    checked_in_today: true,
    streak_days: home.streak_days + 1,
    tasks: home.tasks.map((progress) =>
      progress.task.kind === 'daily_check_in'
        ? { ...progress, status: 'completed', current_count: 1, earned_xp: checkInXp }
        : progress,
    ),
    recent_ledger: [entry, ...home.recent_ledger],
  };
}
