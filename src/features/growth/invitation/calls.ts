import { GetReferralOfferResponseSchema } from '#schema/vorlane/growth/v1/referral_offer_pb.ts';
import { GetMyReferralResponseSchema } from '#schema/vorlane/growth/v1/referral_pb.ts';
import {
  CreateReferralRedemptionRequestSchema,
  CreateReferralRedemptionResponseSchema,
  ListReferralRedemptionsResponseSchema,
  PreviewReferralRedemptionResponseSchema,
} from '#schema/vorlane/growth/v1/referral_redemption_pb.ts';
import { apiCall, messageBody } from '#transport/calls/apiCall.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';
import { mapPersonalReferral, mapReferralOffer, mapReferralRedemption } from './records.ts';

const redemptions = '/growth/referral-redemptions';

export const getPersonalReferral = () =>
  apiCall('GET', '/growth/referral', {
    reply: GetMyReferralResponseSchema,
    read: ({ referral }) => mapPersonalReferral(referral),
  });

export const getReferralOffer = () =>
  apiCall('GET', '/growth/referral-offer', {
    reply: GetReferralOfferResponseSchema,
    read: ({ offer, acceptingRedemptions }) => ({
      offer: mapReferralOffer(offer),
      accepting: acceptingRedemptions,
    }),
  });

/** Returns the benefits of a code, and the reasons why the user can't redeem it. */
export const previewReferralCode = (referralCode: string) =>
  apiCall('POST', `${redemptions}:preview`, {
    body: { referralCode },
    reply: PreviewReferralRedemptionResponseSchema,
    read: ({ offer, eligible, blockers, previewToken, expiresAt }) => ({
      offer: mapReferralOffer(offer),
      eligible,
      blockers: blockers.map(({ code }) => Number(code)),
      token: previewToken,
      expiresAt: timestampToIso(expiresAt),
    }),
  });

export type ReferralPreview = Awaited<ReturnType<typeof previewReferralCode>>;

/** Redeems a code. To repeat a failed request, pass the same `key`, so that the code is redeemed only once. */
export const redeemReferralCode = (previewToken: string, key: string) =>
  apiCall('POST', redemptions, {
    body: messageBody(CreateReferralRedemptionRequestSchema, {
      previewToken,
      idempotency: { key },
    }),
    reply: CreateReferralRedemptionResponseSchema,
    read: ({ redemption }) => mapReferralRedemption(redemption),
  });

export const listReferralRedemptions = (pageToken: string) =>
  apiCall('GET', redemptions, {
    // Use a list of pairs, because it keeps the empty token that the service expects for the first page.
    query: [
      ['page.pageToken', pageToken],
      ['page.limit', '20'],
    ],
    reply: ListReferralRedemptionsResponseSchema,
    read: (list) => ({
      items: list.redemptions.map(mapReferralRedemption),
      next: list.page?.nextPageToken ?? '',
    }),
  });
