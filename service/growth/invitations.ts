/*
 * Lets users preview and redeem each other's referral codes, and lists what they have redeemed. A
 * preview checks the code and issues a token that holds the user and the code. Redeeming needs
 * that token, checks the same rules again, and stores one receipt under both users with different
 * roles. Those stored records are also what the limits are counted from. A redeemer without
 * moments is bound to the inviter as an invited friend.
 */
import { timestampFromDate, timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  GetReferralOfferResponseSchema,
  ReferralLimitSubject,
  ReferralOfferSchema,
} from '#schema/vorlane/growth/v1/referral_offer_pb.ts';
import {
  ConfirmReferralAppDownloadResponseSchema,
  GetMyReferralResponseSchema,
} from '#schema/vorlane/growth/v1/referral_pb.ts';
import {
  CreateReferralRedemptionRequestSchema,
  CreateReferralRedemptionResponseSchema,
  ListReferralRedemptionsRequestSchema,
  ListReferralRedemptionsResponseSchema,
  PreviewReferralRedemptionRequestSchema,
  PreviewReferralRedemptionResponseSchema,
  ReferralBlockerCode,
  ReferralRedemptionSchema,
  ReferralRole,
} from '#schema/vorlane/growth/v1/referral_redemption_pb.ts';
import type { Controller } from '../controller.ts';
import { Collection } from '../core/collection.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { Tickets } from '../core/tickets.ts';
import { sampleOffer } from '../sample/growth.ts';
import { dayNumber, growthNow } from './days.ts';
import { Referrals, referralCodeOf } from './referrals.ts';

/**
 * Built once and used for each preview and receipt, so it must not be changed while handling a
 * request.
 */
const offer = create(ReferralOfferSchema, sampleOffer);
const { policy, inviterBenefits, redeemerBenefits } = offer.packageSpec!;

/**
 * The policy must contain a limit for each subject asked for, because a missing one makes this
 * throw.
 */
const mostOf = (subject: ReferralLimitSubject) =>
  Number(policy!.limits.find((limit) => limit.subject === subject)!.maxRedemptions);

/**
 * Handles requests for referral codes. A user who redeems another user's code gets benefits, and so does the owner of
 * the code.
 */
export const invitations: Controller = (context) => {
  const { state } = context;
  const referrals = new Referrals(context);
  /**
   * Each redemption is stored once for each of the two users. One record stays if the other user's account is deleted.
   */
  const redemptions = new Collection(state, 'referral_redemption', ReferralRedemptionSchema);
  // A ticket remembers who asked for the preview and for which code, so the redeeming request
  // needs to send neither.
  const previews = new Tickets<{ uid: number; code: string }>(600);

  const of = (uid: number, side: ReferralRole) =>
    redemptions.of(uid).filter(({ role }) => role === side);

  /** Returns why the user can't redeem the code, or undefined if they can. */
  function blockerOf(uid: number, code: string) {
    // The first rule that fails decides the answer, so a user sees one reason at a time. The later
    // checks need a known inviter, which is why the code is looked up first.
    const inviter = referrals.inviterBy(code);
    if (inviter === undefined) return ReferralBlockerCode.CODE_INVALID;
    if (inviter === uid) return ReferralBlockerCode.OWN_CODE;
    // The redeemer's limit counts all redemptions ever stored, unlike the inviter's limit below,
    // which starts again each day.
    if (of(uid, ReferralRole.REDEEMER).length >= mostOf(ReferralLimitSubject.REDEEMER))
      return ReferralBlockerCode.ALREADY_REDEEMED;
    const today = dayNumber(growthNow(context));
    // Protobuf stores seconds as a bigint, while Date needs milliseconds: 1700000000n becomes
    // 1700000000000. Both sides of the comparison are day numbers, so the time of day doesn't
    // matter.
    const givenToday = of(inviter, ReferralRole.INVITER).filter(
      ({ receipt }) => dayNumber(new Date(Number(receipt!.redeemedAt!.seconds) * 1000)) === today,
    );
    const isFull = givenToday.length >= mostOf(ReferralLimitSubject.INVITER);
    return isFull ? ReferralBlockerCode.LIMIT_REACHED : undefined;
  }

  function preview(call: ApiRequest) {
    const { uid } = call;
    const { referralCode: code } = read(PreviewReferralRedemptionRequestSchema, call);
    const blocker = blockerOf(uid, code);
    // Counted from the real time, not from the growth clock, which tests can move.
    const expiresAt = timestampFromDate(new Date(Date.now() + previews.lifetimeSeconds * 1000));
    // A token is issued even if there is a blocker, because redeeming checks the rules again. The
    // offer is held back only for an unknown code.
    return reply(PreviewReferralRedemptionResponseSchema, {
      offer: blocker === ReferralBlockerCode.CODE_INVALID ? undefined : offer,
      eligible: blocker === undefined,
      blockers: blocker === undefined ? [] : [{ code: blocker }],
      previewToken: previews.issue({ uid, code }),
      expiresAt,
    });
  }

  function redeem(call: ApiRequest) {
    const { uid } = call;
    const { previewToken } = read(CreateReferralRedemptionRequestSchema, call);
    const previewed = previews.take(previewToken);
    // Covers two cases at once: a token without a ticket gives undefined here, and a ticket of
    // another user has a different uid.
    if (previewed?.uid !== uid)
      throw new HttpError(
        409,
        'REFERRAL_PREVIEW_REQUIRED',
        'The preview has expired. Request another preview',
        {
          referral_preview_required: 'true',
        },
      );
    // Things may have changed since the preview. A user with two open previews passes with the
    // first, and is stopped here with the second.
    const blocker = blockerOf(uid, previewed.code);
    if (blocker !== undefined)
      throw new HttpError(409, 'REFERRAL_BLOCKED', 'The code cannot be redeemed', {
        referral_blocker: ReferralBlockerCode[blocker],
      });

    // The inviter surely exists, since blockerOf would have returned CODE_INVALID otherwise.
    const inviter = referrals.inviterBy(previewed.code)!;
    const redemptionId = `redemption-${state.nextId('referral_redemption')}`;
    // The growth clock is used because the inviter's daily limit compares this time with the
    // growth clock's current day.
    const grantedAt = timestampFromDate(growthNow(context));
    // Gives each benefit an id made from the redemption and the benefit, so the ids differ between
    // redemptions. Benefits are valid from the moment they are granted.
    const grant = (benefits: typeof inviterBenefits) =>
      benefits.map((benefit) => ({
        grantId: `${redemptionId}-${benefit.benefitId}`,
        benefit,
        grantedAt,
        validFrom: grantedAt,
      }));
    // Both users get the same receipt. It holds the code as derived from the inviter, not as the
    // user typed it.
    const receipt = {
      redemptionId,
      referralCode: referralCodeOf(state, inviter),
      offer,
      redeemedAt: grantedAt,
      inviterGrants: grant(inviterBenefits),
      redeemerGrants: grant(redeemerBenefits),
    };
    // The role is part of the key, so the two records of one redemption have different ids.
    const file = (side: number, role: ReferralRole) =>
      redemptions.put(
        side,
        `${redemptionId}-${role}`,
        create(ReferralRedemptionSchema, { role, receipt }),
      );
    file(inviter, ReferralRole.INVITER);
    // Users with moments used the service before, so they don't count as invited friends.
    if (context.collections.moments.ids(uid).length === 0) referrals.bind(inviter, uid);
    const redemption = file(uid, ReferralRole.REDEEMER);
    return reply(CreateReferralRedemptionResponseSchema, { redemption });
  }

  function list(call: ApiRequest) {
    const { role, page: pageRequest } = read(ListReferralRedemptionsRequestSchema, call);
    // An unspecified role is 0 in protobuf, which is falsy, so a request without a role gets both
    // sides.
    const all = redemptions.of(call.uid).filter((each) => !role || each.role === role);
    // Reversing in place is harmless here, because filter has just made a new array.
    const { page, pageInfo } = cursorPage(all.reverse(), pageRequest);
    return reply(ListReferralRedemptionsResponseSchema, { redemptions: page, page: pageInfo });
  }

  const mine = ({ uid, headers }: ApiRequest) =>
    reply(GetMyReferralResponseSchema, { referral: referrals.summary(uid, headers.host!) });
  const current = () =>
    reply(GetReferralOfferResponseSchema, {
      offer,
      acceptingRedemptions: true,
      serverTime: timestampNow(),
    });

  return {
    calls: [
      ['GET', '/growth/referral', 'user', mine],
      // Does nothing, because there is no app to download.
      [
        'POST',
        '/growth/referral:confirm-app-download',
        'user',
        () => reply(ConfirmReferralAppDownloadResponseSchema),
      ],
      ['GET', '/growth/referral-offer', 'user', current],
      ['POST', '/growth/referral-redemptions:preview', 'user', preview],
      ['POST', '/growth/referral-redemptions', 'user', redeem],
      ['GET', '/growth/referral-redemptions', 'user', list],
    ],
  };
};
