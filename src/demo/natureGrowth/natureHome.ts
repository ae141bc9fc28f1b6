/*
 * Builds the sample data of the growth page and computes how it changes on a check-in.
 * `buildNatureDemoHome` describes a user with 320 points at the third level, and `checkIn` takes
 * such a home and returns a new one without changing its argument. Both share `checkInXp` and
 * `checkInTask`, so the points of the task, the ledger and the level agree. The numbers of the
 * level are written by hand, so a change to `levels` or `totalXp` needs matching changes in
 * `xp_to_next` and `progress_percent`.
 */
import { growthDayKey } from '#features/growth/days/growthDay.ts';
import type { GrowthHome } from '#features/growth/home.ts';
import { daysAfter } from '#i18n/isoDays.ts';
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
} from '../growth/sampleRecords.ts';

const levels = sampleLevels([
  ['lv1', 0, '开始记录'],
  ['lv2', 80, '形成习惯'],
  ['lv3', 200, '记录达人，继续保持'],
  ['lv4', 500, '分享与连接'],
  ['lv5', 900, '知识领航者'],
]);

export const checkInXp = 10;

/**
 * `as const` keeps `kind` a literal type instead of widening it to a string. The ledger entries
 * refer to this task through `task_id`.
 */
const checkInTask = {
  task_id: 't-checkin',
  kind: 'daily_check_in',
  name: '每日签到',
  description: '每天打开一次，连续签到有额外经验',
  target_count: 1,
  xp_reward: checkInXp,
} as const;

/**
 * Lies between `lv3` (200) and `lv4` (500): 500 - 320 leaves 180 points, and 120 of 300 points are
 * 40 %.
 */
const totalXp = 320;

/** Returns the ledger entries for the check-ins of the last six days. On the fourth day, the sample user didn't check in. */
const pastCheckIns = () =>
  [1, 2, 3, 5, 6].map((days) =>
    sampleLedgerEntry({
      entry_id: `nature-checkin-${days}`,
      event_id: `nature-e-${days}`,
      xp_delta: checkInXp,
      total_xp: totalXp - checkInXp * days,
      task_id: checkInTask.task_id,
      created_at: `${daysAfter(growthDayKey(), -days)}T04:00:00Z`,
    }),
  );

/**
 * Newest first. Subtracting the points of a row from its total gives the total of the next row:
 * 320 - 10 = 310, 310 - 24 = 286, 286 - 40 = 246, and 246 + 15 = 261. Keep this chain when
 * changing a row. The adjustments have no source.
 */
const otherLedgerEntries = () =>
  (
    [
      ['l-1', 10, 320, 'task', false, 1],
      ['l-2', 24, 310, 'referral', false, 20],
      ['l-3', 40, 286, 'task', false, 30],
      ['l-4', -15, 246, undefined, true, 48],
      ['l-5', 100, 261, undefined, true, 96],
    ] as const
  ).map(([entry_id, xp_delta, total_xp, source, adjustment, hours], index) =>
    sampleLedgerEntry({
      entry_id,
      xp_delta,
      total_xp,
      source,
      adjustment,
      event_id: `e${index + 1}`,
      created_at: hoursAgo(hours),
    }),
  );

/** Returns the growth data of a sample user who checked in on the last three days, but not yet today. */
export function buildNatureDemoHome(): GrowthHome {
  // The same claim supplies `rewards`, `reward_catalog` and `level_rewards` below, so the reward
  // has one ID and one level in all three lists.
  const skin = sampleClaim({
    reward_claim_id: 'r-3',
    level: 4,
    status: 'processing',
    reward: sampleReward({
      reward_id: 'rw-3',
      name: '限定皮肤「豆豆」',
      description: '达到 4 级后解锁',
      specification: { kind: 'theme_grant', theme_id: 'doudou', expires_at: undefined },
    }),
  });
  // The streak of 3 matches the check-ins of the days 1, 2 and 3 in `pastCheckIns`; the gap on day
  // 4 ends it. The streak task repeats this count.
  return {
    ...sampleProgram,
    levels,
    level: {
      current: levels[2]!,
      next: { ...levels[3]!, description: '' },
      total_xp: totalXp,
      xp_to_next: 180,
      progress_percent: 40,
    },
    streak_days: 3,
    checked_in_today: false,
    tasks: [
      sampleTask(checkInTask),
      sampleTask(
        {
          task_id: 't-moment',
          kind: 'valid_moment',
          name: '完成一次有效记录',
          description: '录制并生成一份纪要，时长不少于 3 分钟',
          target_count: 3,
          xp_reward: 40,
        },
        { current_count: 2, earned_xp: 20 },
      ),
      sampleTask({
        task_id: 't-share',
        kind: 'external_share',
        name: '分享纪要到社交平台',
        description: '把任意一份纪要分享到微信或朋友圈',
        target_count: 2,
        xp_reward: 25,
      }),
      sampleTask(
        {
          task_id: 't-referral',
          kind: 'referral_qualified',
          period: 'lifetime',
          name: '邀请好友并达标',
          description: '邀请的好友完成首次有效记录后计入',
          target_count: 5,
          xp_reward: 120,
        },
        { current_count: 1, earned_xp: 24 },
      ),
      sampleTask(
        {
          task_id: 't-streak',
          kind: 'streak_active',
          name: '连续活跃 7 天',
          target_count: 7,
          xp_reward: 30,
          sort_order: 3,
          tiers: sampleTiers([7, 30]),
          condition: { kind: 'streak', target_days: 7 },
        },
        { current_count: 3 },
      ),
    ],
    rewards: [skin],
    reward_catalog: [skin.reward],
    level_rewards: [sampleBinding(skin.reward.reward_id, skin.level, 0)],
    recent_ledger: [...pastCheckIns(), ...otherLedgerEntries()],
    referral: sampleReferral({ registered_count: 8, qualified_count: 3, earned_xp: 240 }),
  };
}

/** Returns the growth data after today's check-in. The points of one check-in aren't enough for the next level. */
export function checkIn(home: GrowthHome): GrowthHome {
  // `level.current` and `level.next` stay as they are, because only the points move: 320 becomes
  // 330, 180 becomes 170 and 40 % becomes 44 %.
  const { level, streak_days } = home;
  const total_xp = level.total_xp + checkInXp;
  // Read once, so that both IDs of the entry contain the same time.
  const now = Date.now();
  const entry = sampleLedgerEntry({
    entry_id: `l-${now}`,
    event_id: `e-${now}`,
    xp_delta: checkInXp,
    total_xp,
    task_id: checkInTask.task_id,
  });
  // The limits keep the missing points at 0 or more and the progress at 100 % or less. The new
  // entry goes to the front of the ledger.
  return {
    ...home,
    level: {
      ...level,
      total_xp,
      xp_to_next: Math.max(0, level.xp_to_next - checkInXp),
      // A check-in brings 10 of the 300 points between two levels, which is rounded up to 4 %.
      progress_percent: Math.min(100, level.progress_percent + 4),
    },
    checked_in_today: true,
    streak_days: streak_days + 1,
    tasks: home.tasks.map((progress) => {
      const { kind, xp_reward } = progress.task;
      if (kind === 'daily_check_in')
        return {
          ...progress,
          status: 'completed',
          current_count: progress.target_count,
          earned_xp: xp_reward,
        };
      // The streak task gets the same count as `streak_days`, here 4 of 7. Other tasks are passed
      // on as the same objects.
      return kind === 'streak_active' ? { ...progress, current_count: streak_days + 1 } : progress;
    }),
    recent_ledger: [entry, ...home.recent_ledger],
  };
}
