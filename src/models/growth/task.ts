/*
 * Turns growth tasks and the progress made on them into plain records with snake_case keys. A
 * progress message carries its task, so mapGrowthTaskProgress passes that through mapGrowthTask,
 * which has the condition read separately. Amounts of XP, caps and versions go through
 * toSafeInteger, whose second argument names the value. The mappers share no state and leave their
 * input as it is.
 */
import { enumWord } from '#schema/readers/enumWords.ts';
import {
  type GrowthTask,
  GrowthTaskKind,
  GrowthTaskPeriod,
  type GrowthTaskProgress,
  GrowthRewardRecipient,
  GrowthTaskStatus,
  ReferralQualificationTrigger,
} from '#schema/vorlane/growth/v1/task_pb.ts';
import { requirePart, timestampToIso, toSafeInteger } from '#transport/calls/replyChecks.ts';

/** Reads the condition under which an action counts for the task. */
function mapGrowthTaskCondition({ condition }: GrowthTask) {
  // `case` tells which message `value` holds. Each branch returns a literal `kind`, by which
  // callers can narrow the union.
  switch (condition.case) {
    case 'validMoment': {
      const { minDurationSeconds, requireSummary } = condition.value;
      return {
        kind: 'valid_moment',
        min_duration_seconds: minDurationSeconds,
        require_summary: requireSummary,
      } as const;
    }
    case 'streak':
      return { kind: 'streak', target_days: condition.value.targetDays } as const;
    case 'externalShare': {
      const { channel, maxCount } = condition.value;
      return { kind: 'external_share', channel, max_count: maxCount } as const;
    }
    case 'referral':
      return {
        kind: 'referral',
        trigger: enumWord(ReferralQualificationTrigger, condition.value.trigger),
        recipient: enumWord(GrowthRewardRecipient, condition.value.recipient),
      } as const;
    // Covers an unset condition, but also a case that has no branch above, so a new condition
    // reads as `none` until it gets one.
    default:
      return { kind: 'none' } as const;
  }
}

export const mapGrowthTask = (task: GrowthTask) => ({
  task_id: task.taskId,
  kind: enumWord(GrowthTaskKind, task.kind),
  period: enumWord(GrowthTaskPeriod, task.period),
  name: task.name,
  description: task.description,
  target_count: task.targetCount,
  xp_reward: toSafeInteger(task.xpReward, 'task XP'),
  daily_xp_cap: toSafeInteger(task.dailyXpCap, 'daily XP cap'),
  min_level: task.minLevel,
  start_at: timestampToIso(task.startAt),
  end_at: timestampToIso(task.endAt),
  active: task.active,
  sort_order: task.sortOrder,
  tiers: task.tiers.map(({ tier, targetCount, xpReward }) => ({
    tier,
    target_count: targetCount,
    xp_reward: toSafeInteger(xpReward, 'tier XP'),
  })),
  condition: mapGrowthTaskCondition(task),
  version: toSafeInteger(task.version, 'task version'),
});

/**
 * requirePart comes first because mapGrowthTask reads the task's fields at once. `target_count` is
 * the progress message's own count, not a copy of the one in `task`.
 */
export const mapGrowthTaskProgress = (progress: GrowthTaskProgress) => ({
  task: mapGrowthTask(requirePart(progress.task, 'growth task')),
  period_start_at: timestampToIso(progress.periodStartAt),
  period_end_at: timestampToIso(progress.periodEndAt),
  current_count: progress.currentCount,
  target_count: progress.targetCount,
  earned_xp: toSafeInteger(progress.earnedXp, 'earned XP'),
  status: enumWord(GrowthTaskStatus, progress.status),
  capped: progress.capped,
});

/**
 * Derived from the mapper, so a field added there also appears here.
 */
export type GrowthTaskProgressRecord = ReturnType<typeof mapGrowthTaskProgress>;
