import type { LevelRewardBinding } from '#schema/vorlane/growth/v1/reward_pb.ts';
import { toSafeInteger } from '#transport/calls/replyChecks.ts';

/** What a level gives. Without a claim, reaching the level is enough. */
export const mapLevelRewardBinding = (binding: LevelRewardBinding) => ({
  binding_id: binding.bindingId,
  level: binding.level,
  reward_id: binding.rewardId,
  display_order: binding.displayOrder,
  claim_required: binding.claimRequired,
  claim_window_days: binding.claimWindowDays,
  active: binding.active,
  version: toSafeInteger(binding.version, 'level reward version'),
});

export type LevelRewardBindingRecord = ReturnType<typeof mapLevelRewardBinding>;
