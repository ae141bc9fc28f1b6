/*
 * Converts reward claims and failed outbox events from messages into plain records for
 * administrators. 64-bit values become checked numbers, enum values become words and timestamps
 * become ISO text. The status and type words are also what the calls in `calls.ts` accept, so a
 * record that was read can supply the arguments of the next request.
 */
import { enumWordOrUnspecified } from '#schema/readers/enumWords.ts';
import {
  type GrowthOutboxDeadLetter,
  GrowthOutboxEventType,
} from '#schema/vorlane/growth/v1/admin_outbox_pb.ts';
import type { AdminRewardClaim } from '#schema/vorlane/growth/v1/admin_reward_claim_pb.ts';
import { RewardClaimStatus } from '#schema/vorlane/growth/v1/reward_claim_pb.ts';
import { requirePart, timestampToIso, toSafeInteger } from '#transport/calls/replyChecks.ts';
import { mapGrowthReward } from './programRecords.ts';

/** Converts a user's claim to a reward, with notes on how the reward was handed out. */
export function mapAdminRewardClaim(message?: AdminRewardClaim) {
  // Accepts undefined so that replies can pass an optional claim directly. The nested reward is
  // required as well.
  const claim = requirePart(message, 'reward claim');
  // An empty `failure_code` becomes undefined, so its presence alone shows a failure. The note and
  // the external reference stay as received, even if empty. Three versions are kept apart: those
  // of the program, the reward and the claim. `version` is the claim's own and the one to send as
  // `expected_version`.
  return {
    reward_claim_id: claim.rewardClaimId,
    reward: mapGrowthReward(requirePart(claim.reward, 'growth reward')),
    level: claim.level,
    status: enumWordOrUnspecified(RewardClaimStatus, claim.status),
    claimable_at: timestampToIso(claim.claimableAt),
    claim_deadline: timestampToIso(claim.claimDeadline),
    granted_at: timestampToIso(claim.grantedAt),
    failure_code: claim.failureCode || undefined,
    user_id: toSafeInteger(claim.userId, 'user ID'),
    program_id: claim.programId,
    program_version: toSafeInteger(claim.programVersion, 'program version'),
    reward_version: toSafeInteger(claim.rewardVersion, 'reward version'),
    fulfillment_note: claim.fulfillmentNote,
    external_reference: claim.externalReference,
    fulfilled_at: timestampToIso(claim.fulfilledAt),
    version: toSafeInteger(claim.version, 'claim version'),
  };
}

/** Converts an event that the service has failed to process and no longer retries. */
export const mapGrowthDeadLetter = (letter: GrowthOutboxDeadLetter) => ({
  type: letter.type === GrowthOutboxEventType.MOMENT ? 'moment' : 'referral',
  event_id: letter.eventId,
  user_id: toSafeInteger(letter.userId, 'dead-letter user ID'),
  attempts: letter.attempts,
  last_error: letter.lastError,
  next_attempt_at: timestampToIso(letter.nextAttemptAt),
  dead_at: timestampToIso(letter.deadAt) ?? '',
  updated_at: timestampToIso(letter.updatedAt) ?? '',
});
