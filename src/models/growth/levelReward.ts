import type { LevelRewardBinding } from '#schema/vorlane/growth/v1/reward_pb.ts';
import { toSafeInteger } from '#transport/calls/replyChecks.ts';

/** Reads the reward of a level. If `claim_required` is false, users get the reward as soon as they reach the level. */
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
