import type { GrowthRewardRecord, RewardClaimRecord } from '#models/growth/rewardClaim.ts';
import type { GrowthHome } from '../home.ts';
import { activeLevels } from './shownLevels.ts';

/** A reward of a level. `claim` is set once the user has reached the level. */
export interface LevelRewardItem {
  level: number;
  reward: GrowthRewardRecord;
  claim?: RewardClaimRecord;
}

/** Whether the user can claim the reward and its deadline hasn't passed. */
export const canClaim = ({ claim }: Pick<LevelRewardItem, 'claim'>): boolean =>
  claim?.status === 'claimable' && !(Date.parse(claim.claim_deadline ?? '') <= Date.now());

/** Returns the rewards of a level, beginning with those that the user has earned. */
export function levelRewardItems(home: GrowthHome, level: number): LevelRewardItem[] {
  const isOwn = level === home.level.current.level;
  const activeLevelNumbers = new Set(activeLevels(home).map((each) => each.level));
  const items: LevelRewardItem[] = home.rewards
    .filter((claim) => claim.level === level || (isOwn && !activeLevelNumbers.has(claim.level)))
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
