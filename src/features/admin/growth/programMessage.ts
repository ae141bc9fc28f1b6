/*
 * Converts an edited growth program back into a protobuf message, the reverse of
 * `mapGrowthProgram`. `toGrowthProgramMessage` walks through levels, tasks, rewards and level
 * rewards, and leaves task conditions and reward specifications to two helpers that build oneof
 * values. Numbers for 64-bit fields become bigints, words become enum values and texts become
 * timestamps. A field added to the records must be added here too, or it is lost when a program is
 * saved.
 */
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { enumValue, type WordOf } from '#schema/readers/enumWords.ts';
import { create } from '#schema/runtime.ts';
import {
  type GrowthProgram,
  GrowthProgramSchema,
  GrowthProgramStatus,
} from '#schema/vorlane/growth/v1/program_pb.ts';
import { GrowthRewardType } from '#schema/vorlane/growth/v1/reward_pb.ts';
import {
  GrowthRewardRecipient,
  GrowthTaskKind,
  GrowthTaskPeriod,
  ReferralQualificationTrigger,
} from '#schema/vorlane/growth/v1/task_pb.ts';
import type { AdminRewardSpecificationRecord, GrowthProgramRecord } from './programRecords.ts';

/**
 * Derived from the program record, so the kinds in the switch below are checked against what
 * `mapGrowthTask` can return.
 */
type TaskConditionRecord = GrowthProgramRecord['tasks'][number]['condition'];

/** Returns undefined if the text is empty or not a time. */
export function toTimestamp(text = '') {
  // `Date` reads a date alone, such as "2026-03-01", as midnight in UTC, but a date with a time
  // and no offset as local time. Pass texts with "Z" or an offset to get the same instant on every
  // device.
  const time = new Date(text);
  // An unreadable text gives a `Date` whose time is NaN. It has to be caught before the
  // conversion, which needs a real instant. Undefined leaves the message field unset.
  return Number.isNaN(time.getTime()) ? undefined : timestampFromDate(time);
}

/** Returns the value of `unspecified` for an unknown word. */
const valueOf = <Type extends Record<string, string | number>>(
  type: Type,
  word?: WordOf<Type> | 'unspecified',
) => enumValue(type, word) ?? enumValue(type, 'unspecified');

/** Converts the condition that completes a task. */
function toTaskConditionMessage(condition: TaskConditionRecord) {
  // The generated types hold a oneof as an object with `case` and `value`. `as const` keeps each
  // `case` a literal type, without which it would widen to string and no longer fit the message.
  switch (condition.kind) {
    case 'valid_moment':
      return {
        case: 'validMoment',
        value: {
          minDurationSeconds: condition.min_duration_seconds,
          requireSummary: condition.require_summary,
        },
      } as const;
    case 'streak':
      return { case: 'streak', value: { targetDays: condition.target_days } } as const;
    case 'external_share':
      return {
        case: 'externalShare',
        value: { channel: condition.channel, maxCount: condition.max_count },
      } as const;
    // Both words go through `valueOf`, so a word that the enum doesn't know is sent as the
    // unspecified value and doesn't stop the conversion.
    case 'referral':
      return {
        case: 'referral',
        value: {
          trigger: valueOf(ReferralQualificationTrigger, condition.trigger),
          recipient: valueOf(GrowthRewardRecipient, condition.recipient),
        },
      } as const;
    // A `case` of undefined is how the library marks a oneof with nothing set. The task is still
    // sent, but without a condition.
    default:
      return { case: undefined } as const;
  }
}

function toRewardSpecificationMessage(specification: AdminRewardSpecificationRecord) {
  // The kinds are those that `mapRewardSpecification` produces. A new kind needs a branch in both
  // functions, since it would otherwise end in the default branch and lose its content.
  switch (specification.kind) {
    // Without `expires_at`, `toTimestamp` returns undefined and the grant is sent with no expiry
    // time.
    case 'theme_grant': {
      const { theme_id: themeId, expires_at } = specification;
      return {
        case: 'themeGrant',
        value: { themeId, expiresAt: toTimestamp(expires_at) },
      } as const;
    }
    case 'manual_cash': {
      const { amount_cents, currency, fulfillment_note: fulfillmentNote } = specification;
      // The amount is in cents and must be whole: 1250 becomes 1250n, while 12.5 throws a
      // RangeError and so stops the conversion of the whole program.
      const amountCents = BigInt(amount_cents);
      return { case: 'manualCash', value: { amountCents, currency, fulfillmentNote } } as const;
    }
    case 'manual_physical': {
      const { item_code: itemCode, fulfillment_note: fulfillmentNote } = specification;
      return { case: 'manualPhysical', value: { itemCode, fulfillmentNote } } as const;
    }
    // Rewards of kind 'none' come here and are sent with the oneof unset, which
    // `mapRewardSpecification` reads as 'none' again.
    default:
      return { case: undefined } as const;
  }
}

/** Converts a program for a request. Throws if points aren't whole numbers, before anything is sent. */
export const toGrowthProgramMessage = (program: GrowthProgramRecord): GrowthProgram =>
  create(GrowthProgramSchema, {
    programId: program.program_id,
    version: BigInt(program.version),
    status: valueOf(GrowthProgramStatus, program.status),
    timezone: program.timezone,
    effectiveAt: toTimestamp(program.effective_at),
    createdAt: toTimestamp(program.created_at),
    updatedAt: toTimestamp(program.updated_at),
    levels: program.levels.map(({ required_xp, ...level }) => ({
      ...level,
      requiredXp: BigInt(required_xp),
    })),
    tasks: program.tasks.map((task) => ({
      taskId: task.task_id,
      kind: valueOf(GrowthTaskKind, task.kind),
      period: valueOf(GrowthTaskPeriod, task.period),
      name: task.name,
      description: task.description,
      targetCount: task.target_count,
      xpReward: BigInt(task.xp_reward),
      dailyXpCap: BigInt(task.daily_xp_cap),
      minLevel: task.min_level,
      startAt: toTimestamp(task.start_at),
      endAt: toTimestamp(task.end_at),
      active: task.active,
      sortOrder: task.sort_order,
      tiers: task.tiers.map(({ tier, target_count, xp_reward }) => ({
        tier,
        targetCount: target_count,
        xpReward: BigInt(xp_reward),
      })),
      condition: toTaskConditionMessage(task.condition),
      version: BigInt(task.version),
    })),
    rewards: program.rewards.map((reward) => ({
      rewardId: reward.reward_id,
      type: valueOf(GrowthRewardType, reward.type),
      name: reward.name,
      description: reward.description,
      quantity: reward.quantity,
      claimDeadline: toTimestamp(reward.claim_deadline),
      active: reward.active,
      specification: toRewardSpecificationMessage(reward.specification),
      version: BigInt(reward.version),
    })),
    levelRewards: program.level_rewards.map((binding) => ({
      bindingId: binding.binding_id,
      level: binding.level,
      rewardId: binding.reward_id,
      displayOrder: binding.display_order,
      claimRequired: binding.claim_required,
      claimWindowDays: binding.claim_window_days,
      active: binding.active,
      version: BigInt(binding.version),
    })),
  });
