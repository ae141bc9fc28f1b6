/*
 * Turns reward claims from the server into plain records. A claim contains its reward, and the
 * reward contains a specification whose `kind` tells which other fields exist. A claim without a
 * reward is refused, while an unknown or missing specification is accepted as `none`. The exported
 * types are derived from the mappers, so a new field in a mapper changes them too.
 */
import { enumWordOrUnspecified } from '#schema/readers/enumWords.ts';
import { type RewardClaim, RewardClaimStatus } from '#schema/vorlane/growth/v1/reward_claim_pb.ts';
import { GrowthRewardType, type PublicGrowthReward } from '#schema/vorlane/growth/v1/reward_pb.ts';
import { requirePart, timestampToIso, toSafeInteger } from '#transport/calls/replyChecks.ts';

/** Reads the content of a reward. Fields that only administrators may see are empty. */
function mapRewardSpecification({ specification }: PublicGrowthReward) {
  // The `as const` on the results keeps each `kind` a literal type, so callers can narrow the
  // specification by comparing it.
  switch (specification.case) {
    case 'themeGrant': {
      const { themeId, expiresAt } = specification.value;
      return {
        kind: 'theme_grant',
        theme_id: themeId,
        expires_at: timestampToIso(expiresAt),
      } as const;
    }
    // The amount is in hundredths of the currency unit, so 500 with EUR means 5 euros. The note is
    // a fixed empty text, which keeps the field present for readers of the record.
    case 'manualCash': {
      const { amountCents, currency } = specification.value;
      return {
        kind: 'manual_cash',
        amount_cents: toSafeInteger(amountCents, 'cash amount'),
        currency,
        fulfillment_note: '',
      } as const;
    }
    // The message has no public details to read here, so both fields are fixed empty texts.
    case 'manualPhysical':
      return { kind: 'manual_physical', item_code: '', fulfillment_note: '' } as const;
    // Also reached when the server sent no specification, because `case` is undefined then.
    default:
      return { kind: 'none' } as const;
  }
}

/** Reads a reward with the data that users may see. */
export const mapPublicGrowthReward = (reward: PublicGrowthReward) => ({
  reward_id: reward.rewardId,
  type: enumWordOrUnspecified(GrowthRewardType, reward.type),
  name: reward.name,
  description: reward.description,
  quantity: reward.quantity,
  claim_deadline: timestampToIso(reward.claimDeadline),
  specification: mapRewardSpecification(reward),
});

/** Reads a reward that a user has unlocked, with the state of its delivery. */
export const mapRewardClaim = (claim: RewardClaim) => ({
  reward_claim_id: claim.rewardClaimId,
  reward: mapPublicGrowthReward(requirePart(claim.reward, 'public growth reward')),
  level: claim.level,
  status: enumWordOrUnspecified(RewardClaimStatus, claim.status),
  claimable_at: timestampToIso(claim.claimableAt),
  claim_deadline: timestampToIso(claim.claimDeadline),
  granted_at: timestampToIso(claim.grantedAt),
  failure_code: claim.failureCode || undefined,
  user_id: claim.userId ? toSafeInteger(claim.userId, 'user ID') : undefined,
  program_id: claim.programId,
  program_version: toSafeInteger(claim.programVersion, 'program version'),
  reward_version: toSafeInteger(claim.rewardVersion, 'reward version'),
});

export type GrowthRewardRecord = ReturnType<typeof mapPublicGrowthReward>;
export type RewardClaimRecord = ReturnType<typeof mapRewardClaim>;
