import type { GrowthRewardRecord, RewardClaimRecord } from '#records/growth/rewardClaim.ts';
import type { GrowthHome } from '../home.ts';

/** What a level gives, with the user's claim to it once there is one. */
export interface LevelRewardItem {
  level: number;
  reward: GrowthRewardRecord;
  claim?: RewardClaimRecord;
}

/** Whether the user can still claim it. */
export const canClaim = ({ claim }: LevelRewardItem): boolean =>
  claim?.status === 'claimable' && !(Date.parse(claim.claim_deadline ?? '') <= Date.now());

type Rewards = Pick<GrowthHome, 'rewards' | 'level_rewards' | 'reward_catalog'>;

/** First what the user has a claim to, then what else the level gives. */
export function levelRewardItems(home: Rewards, level: number): LevelRewardItem[] {
  const items: LevelRewardItem[] = home.rewards
    .filter((claim) => claim.level === level)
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
