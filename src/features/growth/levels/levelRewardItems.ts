import type { GrowthRewardRecord, RewardClaimRecord } from '#models/growth/rewardClaim.ts';
import type { GrowthHome } from '../home.ts';
import { activeLevels } from './shownLevels.ts';

/** What a level gives, with the user's claim to it once there is one. */
export interface LevelRewardItem {
  level: number;
  reward: GrowthRewardRecord;
  claim?: RewardClaimRecord;
}

/** Whether the user can still claim it. */
export const canClaim = ({ claim }: Pick<LevelRewardItem, 'claim'>): boolean =>
  claim?.status === 'claimable' && !(Date.parse(claim.claim_deadline ?? '') <= Date.now());

/**
 * First what the user has a claim to, then what else the level gives. What was earned on a level that is no longer in
 * force stands on the user's own.
 */
export function levelRewardItems(home: GrowthHome, level: number): LevelRewardItem[] {
  const isOwn = level === home.level.current.level;
  const known = new Set(activeLevels(home).map((each) => each.level));
  const items: LevelRewardItem[] = home.rewards
    .filter((claim) => claim.level === level || (isOwn && !known.has(claim.level)))
    .map((claim) => ({ level, reward: claim.reward, claim }));
  const bindings = home.level_rewards
    .filter((binding) => binding.active && binding.level === level)
    .toSorted((one, other) => one.display_order - other.display_order);
  for (const { reward_id } of bindings) {
    const reward = home.reward_catalog.find((each) => each.reward_id === reward_id);
    const isListed = items.some((item) => item.reward.reward_id === reward_id);
    if (reward && !isListed) items.push({ level, reward });
  }
  return items;
}
