/*
 * Converts growth messages into plain records for the views: timestamps become ISO strings, enums
 * become numbers, and optional parts get defaults. Offers and redemptions share the same benefit
 * conversion. Missing data is handled in two ways: a personal code or a receipt is required and
 * its absence throws, while an offer without a policy becomes undefined. The exported types are
 * derived from the functions, so the two can't drift apart.
 */
import type {
  ReferralBenefit,
  ReferralEligibility,
  ReferralOffer,
} from '#schema/vorlane/growth/v1/referral_offer_pb.ts';
import type { GrowthReferralSummary } from '#schema/vorlane/growth/v1/referral_pb.ts';
import {
  type ReferralGrant,
  type ReferralRedemption,
  ReferralRole,
} from '#schema/vorlane/growth/v1/referral_redemption_pb.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';

/** Converts the user's own invitation code and link. */
export function mapPersonalReferral(referral?: GrowthReferralSummary) {
  // An empty code counts as missing too, since the user could share nothing with it.
  if (!referral?.referralCode) throw new Error('Missing personal referral code');
  return { code: referral.referralCode, url: referral.referralUrl };
}

function mapBenefit({ benefitId: id, name, description, benefit }: ReferralBenefit) {
  // Other kinds of benefit keep their name and description, so a view can still show them. The
  // literal `kind` lets callers narrow to the theme fields.
  if (benefit.case !== 'theme')
    return { id, name, description, kind: 'unknown', target: '' } as const;
  const { themeId: target, validity } = benefit.value;
  // A theme without a validity or an expiry ends up with neither `days` nor `expiresAt`, which the
  // views show as permanent.
  const { expiry } = validity ?? {};
  // The expiry holds one case at a time, so at most one of `days` and `expiresAt` is set.
  return {
    id,
    name,
    description,
    kind: 'theme',
    target,
    days: expiry?.case === 'validDays' ? expiry.value : undefined,
    expiresAt: expiry?.case === 'expiresAt' ? timestampToIso(expiry.value) : undefined,
  } as const;
}

/**
 * A missing message yields no restrictions: the dates and days stay undefined, and both
 * verification flags are false.
 */
const mapEligibility = (eligibility?: ReferralEligibility) => ({
  withinDays: eligibility?.registeredWithinDays,
  registeredFrom: timestampToIso(eligibility?.registeredFrom),
  registeredBefore: timestampToIso(eligibility?.registeredBefore),
  verifiedPhone: eligibility?.requireVerifiedPhone ?? false,
  verifiedEmail: eligibility?.requireVerifiedEmail ?? false,
});

/**
 * Converts an offer: the benefits for both people, and who may take part. Returns undefined if the offer has no policy.
 */
export function mapReferralOffer(offer?: ReferralOffer) {
  const { packageSpec: spec } = offer ?? {};
  // The policy supplies the conditions and limits below, so without it there is nothing to build
  // them from.
  if (!offer || !spec?.policy) return undefined;
  const { policy } = spec;
  // `max` becomes a string because a 64-bit count can exceed what a number holds exactly.
  return {
    name: offer.campaignName,
    description: spec.description,
    startsAt: timestampToIso(offer.startsAt),
    endsAt: timestampToIso(offer.endsAt),
    inviter: spec.inviterBenefits.map(mapBenefit),
    redeemer: spec.redeemerBenefits.map(mapBenefit),
    inviterEligibility: mapEligibility(policy.inviter),
    redeemerEligibility: mapEligibility(policy.redeemer),
    limits: policy.limits.map(({ subject, window, maxRedemptions }) => ({
      subject: Number(subject),
      window: Number(window),
      max: String(maxRedemptions),
    })),
    legacyEligibility: Number(policy.legacyEligibility),
    legacyPendingPolicy: Number(policy.legacyPendingPolicy),
  };
}

/**
 * The dates belong to the grant itself and are separate from the expiry inside its benefit.
 */
const mapGrant = ({ grantId, benefit, validFrom, expiresAt }: ReferralGrant) => ({
  id: grantId,
  benefit: benefit && mapBenefit(benefit),
  validFrom: timestampToIso(validFrom),
  expiresAt: timestampToIso(expiresAt),
});

/** Converts a redemption, with the benefits for this user. */
export function mapReferralRedemption(redemption?: ReferralRedemption) {
  // Id, code, campaign and grants all come from the receipt, so a redemption without one can't be
  // shown.
  if (!redemption?.receipt) throw new Error('Missing referral receipt');
  const { role, receipt } = redemption;
  // The receipt has the grants of both people. Any role other than inviter selects the redeemer's.
  const grants = role === ReferralRole.INVITER ? receipt.inviterGrants : receipt.redeemerGrants;
  return {
    id: receipt.redemptionId,
    code: receipt.referralCode,
    role: Number(role),
    campaign: receipt.offer?.campaignName ?? '',
    redeemedAt: timestampToIso(receipt.redeemedAt),
    grants: grants.map(mapGrant),
  };
}

export type PersonalReferral = ReturnType<typeof mapPersonalReferral>;
export type ReferralBenefitItem = ReturnType<typeof mapBenefit>;
export type ReferralEligibilityView = ReturnType<typeof mapEligibility>;
export type ReferralOfferView = NonNullable<ReturnType<typeof mapReferralOffer>>;
export type ReferralRedemptionItem = ReturnType<typeof mapReferralRedemption>;
