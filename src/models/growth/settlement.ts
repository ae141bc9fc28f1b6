import type { GrowthSettlement } from '#schema/vorlane/growth/v1/settlement_pb.ts';
import { requirePart, toSafeInteger } from '#transport/calls/replyChecks.ts';
import { mapRewardClaim } from './rewardClaim.ts';
import { mapGrowthTaskProgress } from './task.ts';

/** Reads the points, levels and rewards that a user got for an action. Throws if the response doesn't contain them. */
export function mapGrowthSettlement({ settlement }: { settlement?: GrowthSettlement }) {
  const given = requirePart(settlement, 'growth settlement');
  return {
    xp_earned: toSafeInteger(given.xpEarned, 'earned XP'),
    total_xp: toSafeInteger(given.totalXp, 'total XP'),
    level_before: given.levelBefore,
    level_after: given.levelAfter,
    tasks: given.tasks.map(mapGrowthTaskProgress),
    new_claims: given.newClaims.map(mapRewardClaim),
    business_event_id: given.businessEventId,
  };
}
