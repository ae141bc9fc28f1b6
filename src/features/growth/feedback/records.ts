/*
 * Turns a feedback message of the API schema into the plain record that the polling, the toast and
 * the reward lists work with. Its claims go through the same mapper as those in the growth home,
 * so `feedbackRewards` can replace one by the other.
 */
import { mapRewardClaim } from '#models/growth/rewardClaim.ts';
import { enumWord } from '#schema/readers/enumWords.ts';
import type { GrowthFeedback } from '#schema/vorlane/growth/v1/feedback_pb.ts';
import { GrowthLedgerSource } from '#schema/vorlane/growth/v1/ledger_pb.ts';
import { timestampToIso, toSafeInteger } from '#transport/calls/replyChecks.ts';

/** Converts a message about the points and rewards that an action has earned. */
export const mapGrowthFeedback = (feedback: GrowthFeedback) => ({
  feedback_id: feedback.feedbackId,
  xp_earned: toSafeInteger(feedback.xpEarned, 'feedback XP'),
  total_xp: toSafeInteger(feedback.totalXp, 'feedback total XP'),
  level_before: feedback.levelBefore,
  level_after: feedback.levelAfter,
  new_claims: feedback.newClaims.map(mapRewardClaim),
  streak_days: feedback.streakDays,
  source: enumWord(GrowthLedgerSource, feedback.source),
  read_at: timestampToIso(feedback.readAt),
  created_at: timestampToIso(feedback.createdAt),
});

/**
 * Follows the mapper, so a field added there appears here too.
 */
export type GrowthFeedbackRecord = ReturnType<typeof mapGrowthFeedback>;
