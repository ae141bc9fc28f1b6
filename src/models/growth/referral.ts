import { enumWord } from '#schema/readers/enumWords.ts';
import {
  type GrowthReferral,
  ReferralSettlementStatus,
  ReferralSourceType,
} from '#schema/vorlane/growth/v1/referral_pb.ts';
import { timestampToIso, toSafeInteger } from '#transport/calls/replyChecks.ts';

/** Reads an invitation: who invited whom, and the points that both got. */
export const mapGrowthReferral = (referral: GrowthReferral) => ({
  referral_id: referral.referralId,
  inviter_user_id: referral.inviterUserId
    ? toSafeInteger(referral.inviterUserId, 'inviter ID')
    : undefined,
  invitee_user_id: referral.inviteeUserId
    ? toSafeInteger(referral.inviteeUserId, 'invitee ID')
    : undefined,
  source_type: enumWord(ReferralSourceType, referral.sourceType),
  source_share_id: referral.sourceShareId || undefined,
  bound_at: timestampToIso(referral.boundAt),
  qualified_at: timestampToIso(referral.qualifiedAt),
  settlement_status: enumWord(ReferralSettlementStatus, referral.settlementStatus),
  inviter_xp: toSafeInteger(referral.inviterXp, 'inviter XP'),
  invitee_xp: toSafeInteger(referral.inviteeXp, 'invitee XP'),
  version: toSafeInteger(referral.version, 'referral version'),
});
