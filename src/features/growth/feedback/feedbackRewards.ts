/*
 * Merges the claims of a feedback record with those of the growth home, then splits them by status
 * and by whether their level grants them without a claim. Where both have the same claim, the copy
 * from the home wins.
 */
import type { RewardClaimRecord } from '#models/growth/rewardClaim.ts';
import type { GrowthHome } from '../home.ts';
import type { GrowthFeedbackRecord } from './records.ts';

type Home = Pick<GrowthHome, 'program_id' | 'program_version' | 'level_rewards' | 'rewards'>;

/**
 * Returns the rewards of the new levels: those that the user has got automatically, and those that wait to be claimed.
 */
export function feedbackRewards(
  { new_claims, level_before, level_after }: GrowthFeedbackRecord,
  home?: Home,
): { automatic: RewardClaimRecord[]; claimable: RewardClaimRecord[] } {
  // Without a home, this is false for each claim, so `automatic` stays empty.
  const isAutomatic = ({ program_id, program_version, level, reward }: RewardClaimRecord) =>
    home !== undefined &&
    program_id === home.program_id &&
    program_version === home.program_version &&
    home.level_rewards.some(
      (binding) =>
        binding.active &&
        !binding.claim_required &&
        binding.level === level &&
        binding.reward_id === reward.reward_id,
    );
  const claims = new Map(new_claims.map((claim) => [claim.reward_claim_id, claim]));
  for (const claim of home?.rewards ?? []) {
    // The old level is excluded and the new one included: from 2 to 4, levels 3 and 4 count.
    const isOfNewLevel = claim.level > level_before && claim.level <= level_after;
    if (claims.has(claim.reward_claim_id) || (isOfNewLevel && isAutomatic(claim)))
      claims.set(claim.reward_claim_id, claim);
  }
  const all = [...claims.values()];
  // A claim with another status, such as "processing", is in neither list.
  return {
    automatic: all.filter(
      (claim) => (claim.status === 'granted' || claim.status === 'fulfilled') && isAutomatic(claim),
    ),
    claimable: all.filter((claim) => claim.status === 'claimable' && !isAutomatic(claim)),
  };
}
