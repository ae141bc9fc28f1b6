/*
 * Defines the requests of the growth feature. Each one names its method and path, and where a
 * reply matters, the schema that parses it and a `read` function that turns it into a record. The
 * mappers reject incomplete replies, so a caller gets either a complete record or a failed call.
 * Components reach these functions through `growthApi`.
 */
import { mapRewardClaim } from '#models/growth/rewardClaim.ts';
import { mapGrowthSettlement } from '#models/growth/settlement.ts';
import {
  ClaimActivityBenefitRequestSchema,
  ClaimActivityBenefitResponseSchema,
  GetMyActivityResponseSchema,
  ListMyActivitiesResponseSchema,
} from '#schema/vorlane/growth/v1/activity_pb.ts';
import { ListGrowthFeedbackResponseSchema } from '#schema/vorlane/growth/v1/feedback_pb.ts';
import { GetGrowthHomeResponseSchema } from '#schema/vorlane/growth/v1/home_pb.ts';
import { ConfirmReferralAppDownloadResponseSchema } from '#schema/vorlane/growth/v1/referral_pb.ts';
import {
  ClaimRewardRequestSchema,
  ClaimRewardResponseSchema,
} from '#schema/vorlane/growth/v1/reward_claim_pb.ts';
import {
  CheckInRequestSchema,
  CheckInResponseSchema,
} from '#schema/vorlane/growth/v1/settlement_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { requirePart, timestampToIso } from '#transport/calls/replyChecks.ts';
import { asNewRequest } from '#transport/calls/requestValues.ts';
import { mapActivityGrant, mapUserActivity } from './activities/records.ts';
import { mapGrowthFeedback } from './feedback/records.ts';
import { mapGrowthHome } from './home.ts';

export const getGrowthHome = () =>
  apiCall('GET', '/growth/home', {
    reply: GetGrowthHomeResponseSchema,
    read: mapGrowthHome,
  });

/**
 * Finished campaigns are left out unless the caller asks for them.
 */
export const listMyActivities = (includeFinished = false) =>
  apiCall('GET', '/growth/activities', {
    query: { includeFinished },
    reply: ListMyActivitiesResponseSchema,
    // If one activity is incomplete, `mapUserActivity` throws and the whole list fails, not just
    // that entry.
    read: ({ activities, serverTime }) => ({
      activities: activities.map(mapUserActivity),
      server_time: timestampToIso(serverTime),
    }),
  });

export const getMyActivity = (id: string) =>
  apiCall('GET', path`/growth/activities/${id}`, {
    reply: GetMyActivityResponseSchema,
    // `activity` may be missing in the reply. The mapper accepts undefined and throws its own
    // error for it.
    read: ({ activity }) => mapUserActivity(activity),
  });

/**
 * The id goes into both the path and the body, so the two must stay the same. The result is only
 * the claimed grant, without the milestone or campaign around it.
 */
export const claimActivityBenefit = (grantId: string) =>
  apiCall('POST', path`/growth/activity-benefits/${grantId}:claim`, {
    body: messageBody(ClaimActivityBenefitRequestSchema, { grantId, ...asNewRequest() }),
    reply: ClaimActivityBenefitResponseSchema,
    read: ({ grant }) => mapActivityGrant(grant),
  });

/**
 * `asNewRequest` runs inside the function, so its values are made anew for each check-in. Moving
 * it to a constant would make all check-ins share them.
 */
export const checkIn = () =>
  apiCall('POST', '/growth/check-in', {
    body: messageBody(CheckInRequestSchema, asNewRequest()),
    reply: CheckInResponseSchema,
    read: mapGrowthSettlement,
  });

export const claimGrowthReward = (rewardClaimId: string) =>
  apiCall('POST', path`/growth/rewards/${rewardClaimId}:claim`, {
    body: messageBody(ClaimRewardRequestSchema, { rewardClaimId, ...asNewRequest() }),
    reply: ClaimRewardResponseSchema,
    // `mapRewardClaim` is given a claim that exists, because `requirePart` deals with a missing
    // one first, using the text as the name of the part.
    read: ({ claim }) => mapRewardClaim(requirePart(claim, 'reward claim')),
  });

/** Reports that an invited user has installed the application. Returns whether the reward was granted. */
export const confirmReferralAppDownload = () =>
  apiCall('POST', '/growth/referral:confirm-app-download', {
    body: {},
    reply: ConfirmReferralAppDownloadResponseSchema,
    read: ({ referralSettled }) => ({ referral_settled: referralSettled }),
  });

/**
 * Asks for one page of ten messages and doesn't follow further pages. Messages beyond that can
 * turn up in a later call, once the earlier ones are acknowledged and no longer unread.
 */
export const listGrowthFeedback = (unreadOnly = true) =>
  apiCall('GET', '/growth/feedback', {
    query: { unread_only: unreadOnly, 'page.limit': 10 },
    reply: ListGrowthFeedbackResponseSchema,
    read: ({ feedback }) => feedback.map(mapGrowthFeedback),
  });

/**
 * No reply schema is given, because callers need only know whether the call succeeded.
 */
export const acknowledgeGrowthFeedback = (id: string) =>
  apiCall('POST', path`/growth/feedback/${id}:acknowledge`, { body: asNewRequest() });
