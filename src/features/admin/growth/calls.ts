/*
 * Sends the administrators' requests about growth programs, metrics, referrals, points, reward
 * claims and failed outbox events. List calls go through `listQuery`, which adds the page limit
 * and token, and return cursor pages. A program is meant to pass through validation first, because
 * publishing needs the token from that reply. Several changes also carry an expected version taken
 * from a record read earlier, so callers must keep the version together with the data they edit.
 */
import type { DescMessage, MessageInitShape } from '@bufbuild/protobuf';
import { withPageQuery } from '#base/query.ts';
import { randomUuid } from '#base/random.ts';
import { mapGrowthLedgerEntry } from '#models/growth/ledgerEntry.ts';
import { mapGrowthLevelProgress } from '#models/growth/level.ts';
import { mapGrowthReferral } from '#models/growth/referral.ts';
import { enumValue, type WordOf } from '#schema/readers/enumWords.ts';
import {
  AdminAdjustUserXpRequestSchema,
  AdminAdjustUserXpResponseSchema,
  AdminFreezeGrowthReferralRequestSchema,
  AdminFreezeGrowthReferralResponseSchema,
  AdminGetGrowthMetricsRequestSchema,
  AdminGetGrowthMetricsResponseSchema,
  AdminListGrowthLedgerRequestSchema,
  AdminListGrowthLedgerResponseSchema,
  AdminListGrowthReferralsRequestSchema,
  AdminListGrowthReferralsResponseSchema,
} from '#schema/vorlane/growth/v1/admin_growth_pb.ts';
import {
  AdminListGrowthOutboxDeadLettersRequestSchema,
  AdminListGrowthOutboxDeadLettersResponseSchema,
  AdminRetryGrowthOutboxRequestSchema,
  AdminRetryGrowthOutboxResponseSchema,
  GrowthOutboxEventType,
} from '#schema/vorlane/growth/v1/admin_outbox_pb.ts';
import {
  AdminArchiveGrowthProgramRequestSchema,
  AdminArchiveGrowthProgramResponseSchema,
  AdminCreateGrowthProgramRequestSchema,
  AdminCreateGrowthProgramResponseSchema,
  AdminGetGrowthPublishImpactRequestSchema,
  AdminGetGrowthPublishImpactResponseSchema,
  AdminListGrowthProgramsRequestSchema,
  AdminListGrowthProgramsResponseSchema,
  AdminPublishGrowthProgramRequestSchema,
  AdminPublishGrowthProgramResponseSchema,
  AdminUpdateGrowthProgramRequestSchema,
  AdminUpdateGrowthProgramResponseSchema,
  AdminValidateGrowthProgramRequestSchema,
  AdminValidateGrowthProgramResponseSchema,
} from '#schema/vorlane/growth/v1/admin_program_pb.ts';
import {
  AdminListGrowthRewardClaimsRequestSchema,
  AdminListGrowthRewardClaimsResponseSchema,
  AdminUpdateGrowthRewardFulfillmentRequestSchema,
  AdminUpdateGrowthRewardFulfillmentResponseSchema,
} from '#schema/vorlane/growth/v1/admin_reward_claim_pb.ts';
import { RewardClaimStatus } from '#schema/vorlane/growth/v1/reward_claim_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { toCursorPage } from '#transport/calls/pages.ts';
import { requirePart, toSafeInteger } from '#transport/calls/replyChecks.ts';
import { asNewRequest } from '#transport/calls/requestValues.ts';
import { mapAdminRewardClaim, mapGrowthDeadLetter } from './operationRecords.ts';
import { toGrowthProgramMessage, toTimestamp } from './programMessage.ts';
import { type GrowthProgramRecord, mapGrowthProgram } from './programRecords.ts';

/* Calls that convert numbers or times are async, so that an invalid value rejects the promise. */

const base = '/admin/growth';

/**
 * Where a page starts and how long it may be. The list filters below extend this type, so that
 * their calls can split off the paging members with a rest pattern and hand them to `listQuery`
 * unchanged.
 */
interface Place {
  page_token?: string;
  limit?: number;
}

/**
 * The words of the enum plus 'unspecified', so that a status read by `mapAdminRewardClaim` can be
 * used in a filter or an update again.
 */
type ClaimStatus = WordOf<typeof RewardClaimStatus> | 'unspecified';

/** Builds the query of a list request. */
const listQuery = <Type extends DescMessage>(
  type: Type,
  filter: MessageInitShape<Type>,
  { page_token, limit = 100 }: Place,
) =>
  withPageQuery(messageBody(type, filter), { 'page.limit': limit, 'page.page_token': page_token });

/** Returns `UNSPECIFIED` for an unknown status. */
const claimStatus = (word?: ClaimStatus) =>
  enumValue(RewardClaimStatus, word) ?? RewardClaimStatus.UNSPECIFIED;

/**
 * Every word other than 'moment' counts as a referral, even an empty one. A caller that allows an
 * empty type must handle it before calling this, as `adminListGrowthOutboxDeadLetters` does. The
 * two words are those that `mapGrowthDeadLetter` returns.
 */
const eventType = (word: string) =>
  word === 'moment' ? GrowthOutboxEventType.MOMENT : GrowthOutboxEventType.REFERRAL;

/**
 * Shared by the calls that return one program: create, update, publish and archive. The parameter
 * type is derived from `mapGrowthProgram`, which also deals with a reply that has no program.
 */
const readProgram = ({ program }: { program?: Parameters<typeof mapGrowthProgram>[0] }) =>
  mapGrowthProgram(program);

/**
 * Not async, because no argument is converted to a bigint or a time here. Archived programs are
 * left out of the request's scope unless the caller asks for them.
 */
export const adminListGrowthPrograms = (includeArchived = false, page_token = '', limit = 100) =>
  apiCall('GET', `${base}/programs`, {
    query: listQuery(
      AdminListGrowthProgramsRequestSchema,
      { includeArchived },
      { page_token, limit },
    ),
    reply: AdminListGrowthProgramsResponseSchema,
    // Each entry is a full program with its levels, tasks and rewards, not a summary, so an entry
    // can be edited and passed to `adminUpdateGrowthProgram`.
    read: ({ programs, page }) => toCursorPage(programs.map(mapGrowthProgram), page),
  });

/**
 * The whole program is converted before the request is made, so points that aren't whole numbers
 * reject the promise and nothing is sent. `asNewRequest` runs again on every call, so calling this
 * twice makes two separate requests.
 */
export const adminCreateGrowthProgram = async (program: GrowthProgramRecord) =>
  apiCall('POST', `${base}/programs`, {
    body: messageBody(AdminCreateGrowthProgramRequestSchema, {
      program: toGrowthProgramMessage(program),
      ...asNewRequest(),
    }),
    reply: AdminCreateGrowthProgramResponseSchema,
    read: readProgram,
  });

/**
 * `program.version` is sent twice, in the program itself and as `expectedVersion`. Callers should
 * therefore edit the other members and leave the version as it was loaded. After a successful
 * update, continue with the returned record and not with the one passed in.
 */
export const adminUpdateGrowthProgram = async (program: GrowthProgramRecord) =>
  apiCall('PUT', path`/admin/growth/programs/${program.program_id}`, {
    body: messageBody(AdminUpdateGrowthProgramRequestSchema, {
      program: toGrowthProgramMessage(program),
      expectedVersion: BigInt(program.version),
      ...asNewRequest(),
    }),
    reply: AdminUpdateGrowthProgramResponseSchema,
    read: readProgram,
  });

/**
 * Takes the program as it is in the editor, by value and not by ID, so changes that were never
 * sent to the service can be checked too.
 */
export const adminValidateGrowthProgram = async (program: GrowthProgramRecord) =>
  apiCall('POST', `${base}/programs:validate`, {
    body: messageBody(AdminValidateGrowthProgramRequestSchema, {
      program: toGrowthProgramMessage(program),
    }),
    reply: AdminValidateGrowthProgramResponseSchema,
    read({ validation }) {
      // An invalid program is a normal result with `valid` and `issues`, not an error.
      // `requirePart` deals with the other case, a reply that has no validation at all.
      const { valid, issues, validationToken } = requirePart(validation, 'growth validation');
      // The `path` of an issue gets another name while it is unpacked, so that it doesn't hide the
      // imported `path` tag. Copying the members one by one also keeps message internals such as
      // `$typeName` out of the result.
      return {
        valid,
        issues: issues.map(({ code, path: issuePath, message }) => ({
          code,
          path: issuePath,
          message,
        })),
        validation_token: validationToken,
      };
    },
  });

/** Returns how publishing this version would affect the users. */
export const adminGetGrowthPublishImpact = async (programId: string, version: number) =>
  apiCall('GET', path`/admin/growth/programs/${programId}/versions/${version}:impact`, {
    query: messageBody(AdminGetGrowthPublishImpactRequestSchema, {
      programId,
      version: BigInt(version),
    }),
    reply: AdminGetGrowthPublishImpactResponseSchema,
    read({ impact }) {
      // The two user-related counts go through `toSafeInteger`, because 64-bit values can exceed
      // what a number holds exactly, 2^53 - 1. The text passed along names the count concerned.
      const counts = requirePart(impact, 'growth publish impact');
      return {
        affected_users: toSafeInteger(counts.affectedUsers, 'affected users'),
        new_claimable_rewards: toSafeInteger(counts.newClaimableRewards, 'new claimable rewards'),
        active_tasks: counts.activeTasks,
      };
    },
  });

/**
 * Parses the time when a program takes effect. Throws for an invalid text, because a program without a time would take
 * effect at once.
 */
function timeOfEffect(text: string) {
  // `toTimestamp` returns undefined both for an empty text and for one it can't parse, so its
  // result alone can't tell the two apart.
  const time = toTimestamp(text);
  // An empty or blank text passes and returns undefined, which leaves the time unset.
  // "2026-03-01T08:00:00Z" gives a timestamp, while "soon" gives none although it has content, and
  // throws.
  if (text.trim() && !time) throw new Error(`Not a time: ${text}`);
  return time;
}

/** Publishes a program. `validationToken` comes from `adminValidateGrowthProgram`. */
export const adminPublishGrowthProgram = async (
  programId: string,
  expectedVersion: number,
  validationToken: string,
  effectiveAt = '',
) =>
  apiCall('POST', path`/admin/growth/programs/${programId}:publish`, {
    body: messageBody(AdminPublishGrowthProgramRequestSchema, {
      programId,
      expectedVersion: BigInt(expectedVersion),
      effectiveAt: timeOfEffect(effectiveAt),
      validationToken,
      ...asNewRequest(),
    }),
    reply: AdminPublishGrowthProgramResponseSchema,
    read: readProgram,
  });

/**
 * `BigInt` throws a RangeError for a version such as 1.5. Being async, the call then rejects
 * instead of throwing at the caller.
 */
export const adminArchiveGrowthProgram = async (programId: string, expectedVersion: number) =>
  apiCall('POST', path`/admin/growth/programs/${programId}:archive`, {
    body: messageBody(AdminArchiveGrowthProgramRequestSchema, {
      programId,
      expectedVersion: BigInt(expectedVersion),
      ...asNewRequest(),
    }),
    reply: AdminArchiveGrowthProgramResponseSchema,
    read: readProgram,
  });

/**
 * Without an ID, the request carries an empty `programId` and so names no single program.
 */
export const adminGetGrowthMetrics = (programId = '') =>
  apiCall('GET', `${base}/metrics`, {
    query: messageBody(AdminGetGrowthMetricsRequestSchema, { programId }),
    reply: AdminGetGrowthMetricsResponseSchema,
    // Both figures become plain numbers, so they can be used in arithmetic with other numbers,
    // which a bigint doesn't allow.
    read: ({ metrics }) =>
      metrics.map(({ name, count, value }) => ({
        name,
        count: toSafeInteger(count, 'metric count'),
        value: toSafeInteger(value, 'metric value'),
      })),
  });

/**
 * The two IDs are independent: either, both or neither may be given.
 */
interface ReferralFilter extends Place {
  inviter_user_id?: number;
  invitee_user_id?: number;
}

/**
 * An ID that is left out becomes 0n in the request. The rest pattern gathers `page_token` and
 * `limit` in `place`, and `listQuery` sets the limit to 100 if it is missing.
 */
export const adminListGrowthReferrals = async ({
  inviter_user_id = 0,
  invitee_user_id = 0,
  ...place
}: ReferralFilter = {}) =>
  apiCall('GET', `${base}/referrals`, {
    query: listQuery(
      AdminListGrowthReferralsRequestSchema,
      { inviterUserId: BigInt(inviter_user_id), inviteeUserId: BigInt(invitee_user_id) },
      place,
    ),
    reply: AdminListGrowthReferralsResponseSchema,
    read: ({ referrals, page }) => toCursorPage(referrals.map(mapGrowthReferral), page),
  });

/**
 * Takes paging as separate arguments and not as a `Place`, so a caller who wants the next page
 * must also repeat the user ID, or pass 0 as before.
 */
export const adminListGrowthLedger = async (userId = 0, page_token = '', limit = 100) =>
  apiCall('GET', `${base}/ledger`, {
    query: listQuery(
      AdminListGrowthLedgerRequestSchema,
      { userId: BigInt(userId) },
      { page_token, limit },
    ),
    reply: AdminListGrowthLedgerResponseSchema,
    read: ({ entries, page }) => toCursorPage(entries.map(mapGrowthLedgerEntry), page),
  });

interface RewardClaimFilter extends Place {
  user_id?: number;
  status?: ClaimStatus;
}

/**
 * With no arguments, the filter holds user 0n and the status `UNSPECIFIED`. A caller that pages on
 * must pass the same user and status again along with the token.
 */
export const adminListGrowthRewardClaims = async ({
  user_id = 0,
  status,
  ...place
}: RewardClaimFilter = {}) =>
  apiCall('GET', `${base}/reward-claims`, {
    query: listQuery(
      AdminListGrowthRewardClaimsRequestSchema,
      { userId: BigInt(user_id), status: claimStatus(status) },
      place,
    ),
    reply: AdminListGrowthRewardClaimsResponseSchema,
    read: ({ claims, page }) => toCursorPage(claims.map(mapAdminRewardClaim), page),
  });

/**
 * `expected_version` is the `version` of the claim as last read through `mapAdminRewardClaim`. It
 * is a plain number here and becomes a bigint in the request.
 */
interface Fulfillment {
  reward_claim_id: string;
  status: ClaimStatus;
  note: string;
  external_reference?: string;
  expected_version: number;
}

/** Saves whether the user has received a reward that is sent by hand, such as a voucher. */
export const adminUpdateGrowthRewardFulfillment = async (fulfillment: Fulfillment) =>
  apiCall('POST', path`/admin/growth/reward-claims/${fulfillment.reward_claim_id}:fulfill`, {
    body: messageBody(AdminUpdateGrowthRewardFulfillmentRequestSchema, {
      rewardClaimId: fulfillment.reward_claim_id,
      status: claimStatus(fulfillment.status),
      note: fulfillment.note,
      externalReference: fulfillment.external_reference,
      expectedVersion: BigInt(fulfillment.expected_version),
      ...asNewRequest(),
    }),
    reply: AdminUpdateGrowthRewardFulfillmentResponseSchema,
    // The returned claim carries its current version, which the next change to the same claim
    // needs.
    read: ({ claim }) => mapAdminRewardClaim(claim),
  });

/**
 * Changes the points of a user. To repeat a failed request, pass the same `key`, so that the points change only once.
 */
export const adminAdjustUserXp = async (
  userId: number,
  xpDelta: number,
  reason: string,
  key: string = randomUuid(),
) =>
  apiCall('POST', path`/admin/growth/users/${userId}:adjust-xp`, {
    body: messageBody(AdminAdjustUserXpRequestSchema, {
      userId: BigInt(userId),
      xpDelta: BigInt(xpDelta),
      reason,
      idempotency: { key },
    }),
    reply: AdminAdjustUserXpResponseSchema,
    // Both parts are required: the level that the user now has and the ledger entry for the
    // change. If one is missing, the result isn't returned half filled.
    read: ({ level, entry }) => ({
      level: mapGrowthLevelProgress(requirePart(level, 'growth level')),
      entry: mapGrowthLedgerEntry(requirePart(entry, 'growth ledger entry')),
    }),
  });

/**
 * One call serves both directions, because `freeze` is sent as given, true or false. The expected
 * version belongs to the referral, not to a program.
 */
export const adminFreezeGrowthReferral = async (
  referralId: string,
  freeze: boolean,
  reason: string,
  expectedVersion: number,
) =>
  apiCall('POST', path`/admin/growth/referrals/${referralId}:freeze`, {
    body: messageBody(AdminFreezeGrowthReferralRequestSchema, {
      referralId,
      freeze,
      reason,
      expectedVersion: BigInt(expectedVersion),
      ...asNewRequest(),
    }),
    reply: AdminFreezeGrowthReferralResponseSchema,
    read: ({ referral }) => mapGrowthReferral(requirePart(referral, 'growth referral')),
  });

/**
 * `type` and `eventId` can be taken from the `type` and `event_id` of a dead letter, since
 * `eventType` reverses the words that `mapGrowthDeadLetter` chooses.
 */
export const adminRetryGrowthOutbox = (type: string, eventId: string, reason: string) =>
  apiCall('POST', path`/admin/growth/outbox/${eventId}:retry`, {
    body: messageBody(AdminRetryGrowthOutboxRequestSchema, {
      type: eventType(type),
      eventId,
      reason,
      ...asNewRequest(),
    }),
    reply: AdminRetryGrowthOutboxResponseSchema,
    read: ({ requeued }) => ({ requeued }),
  });

/**
 * The empty type is handled first, because `eventType` would turn it into `REFERRAL`. So '' asks
 * for `UNSPECIFIED`, 'moment' for `MOMENT` and 'referral' for `REFERRAL`.
 */
export const adminListGrowthOutboxDeadLetters = (type = '', page_token = '', limit = 100) =>
  apiCall('GET', `${base}/outbox/dead-letters`, {
    query: listQuery(
      AdminListGrowthOutboxDeadLettersRequestSchema,
      { type: type ? eventType(type) : GrowthOutboxEventType.UNSPECIFIED },
      { page_token, limit },
    ),
    reply: AdminListGrowthOutboxDeadLettersResponseSchema,
    read: ({ deadLetters, page }) => toCursorPage(deadLetters.map(mapGrowthDeadLetter), page),
  });
