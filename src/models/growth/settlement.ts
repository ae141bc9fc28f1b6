import type { GrowthSettlement } from '#schema/vorlane/growth/v1/settlement_pb.ts';
import { requirePart, toSafeInteger } from '#transport/calls/replyChecks.ts';
import { mapRewardClaim } from './rewardClaim.ts';
import { mapGrowthTaskProgress } from './task.ts';

/** Reads the points, levels and rewards that a user got for an action. Throws if the response doesn't contain them. */
export function mapGrowthSettlement({ settlement }: { settlement?: GrowthSettlement }) {
  const source = requirePart(settlement, 'growth settlement');
  return {
    xp_earned: toSafeInteger(source.xpEarned, 'earned XP'),
    total_xp: toSafeInteger(source.totalXp, 'total XP'),
    level_before: source.levelBefore,
    level_after: source.levelAfter,
    tasks: source.tasks.map(mapGrowthTaskProgress),
    new_claims: source.newClaims.map(mapRewardClaim),
    business_event_id: source.businessEventId,
  };
}
