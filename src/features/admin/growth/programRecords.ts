/*
 * Converts growth programs and their rewards from messages into plain records that an editor can
 * hold. `mapGrowthProgram` passes each list to a mapper for its entries, and `mapGrowthReward`
 * also serves the reward claims. The record types are derived from the mappers, so changing what a
 * mapper returns changes the type that `programMessage.ts` must convert back.
 */
import { mapGrowthLevel } from '#models/growth/level.ts';
import { mapLevelRewardBinding } from '#models/growth/levelReward.ts';
import { mapGrowthTask } from '#models/growth/task.ts';
import { enumWord, enumWordOrUnspecified } from '#schema/readers/enumWords.ts';
import {
  type GrowthProgram,
  GrowthProgramStatus,
  type GrowthReward,
} from '#schema/vorlane/growth/v1/program_pb.ts';
import { GrowthRewardType } from '#schema/vorlane/growth/v1/reward_pb.ts';
import { requirePart, timestampToIso, toSafeInteger } from '#transport/calls/replyChecks.ts';

/** Converts the content of a reward. */
function mapRewardSpecification({ specification }: GrowthReward) {
  // Switching on `case` tells TypeScript which `value` belongs to it. `as const` makes each `kind`
  // a literal, so the results form a union that callers can narrow by `kind`.
  switch (specification.case) {
    case 'themeGrant': {
      const { themeId, expiresAt } = specification.value;
      return {
        kind: 'theme_grant',
        theme_id: themeId,
        expires_at: timestampToIso(expiresAt),
      } as const;
    }
    // The amount stays in cents, so 1250 stands for 12.50 in a currency with two decimals. It
    // becomes a checked number here and a bigint again on the way back.
    case 'manualCash': {
      const { amountCents, currency, fulfillmentNote } = specification.value;
      return {
        kind: 'manual_cash',
        amount_cents: toSafeInteger(amountCents, 'cash amount'),
        currency,
        fulfillment_note: fulfillmentNote,
      } as const;
    }
    case 'manualPhysical': {
      const { itemCode, fulfillmentNote } = specification.value;
      return {
        kind: 'manual_physical',
        item_code: itemCode,
        fulfillment_note: fulfillmentNote,
      } as const;
    }
    // Covers a reward with no specification set, so callers find a `kind` on every record and
    // needn't test for undefined.
    default:
      return { kind: 'none' } as const;
  }
}

/**
 * `version` counts for the reward itself and is separate from the version of the program that
 * contains it.
 */
export const mapGrowthReward = (reward: GrowthReward) => ({
  reward_id: reward.rewardId,
  type: enumWordOrUnspecified(GrowthRewardType, reward.type),
  name: reward.name,
  description: reward.description,
  quantity: reward.quantity,
  claim_deadline: timestampToIso(reward.claimDeadline),
  active: reward.active,
  specification: mapRewardSpecification(reward),
  version: toSafeInteger(reward.version, 'reward version'),
});

/** Converts one version of a growth program, with all its levels, tasks and rewards. */
export function mapGrowthProgram(message?: GrowthProgram) {
  // Replies may lack the program, so the check is made here once for all calls that return one.
  const program = requirePart(message, 'growth program');
  return {
    program_id: program.programId,
    version: toSafeInteger(program.version, 'program version'),
    status: enumWord(GrowthProgramStatus, program.status),
    timezone: program.timezone,
    effective_at: timestampToIso(program.effectiveAt),
    created_at: timestampToIso(program.createdAt),
    updated_at: timestampToIso(program.updatedAt),
    levels: program.levels.map(mapGrowthLevel),
    tasks: program.tasks.map(mapGrowthTask),
    rewards: program.rewards.map(mapGrowthReward),
    level_rewards: program.levelRewards.map(mapLevelRewardBinding),
  };
}

/**
 * Both the result of reading and the input for creating, updating and validating a program.
 */
export type GrowthProgramRecord = ReturnType<typeof mapGrowthProgram>;
/**
 * A union over `kind`: 'theme_grant', 'manual_cash', 'manual_physical' or 'none'.
 */
export type AdminRewardSpecificationRecord = ReturnType<typeof mapRewardSpecification>;
