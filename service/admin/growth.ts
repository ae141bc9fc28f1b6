/*
 * Lets administrators run the growth programmes and correct what users earned from them. A
 * programme goes from draft to published to archived: `validate` signs faultless content, and
 * `publish` accepts a programme only with the signature of its stored content. The other handlers
 * list or change ledger entries, reward claims and referrals, which belong to single users.
 * Programmes, referrals and claims carry a version that each change raises by one, and a change
 * based on an older version is refused. All routes need the permission `growth.manage`.
 */
import { timestampDate, timestampNow } from '@bufbuild/protobuf/wkt';
import { create, toJson } from '#schema/runtime.ts';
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
  AdminListGrowthOutboxDeadLettersResponseSchema,
  AdminRetryGrowthOutboxResponseSchema,
} from '#schema/vorlane/growth/v1/admin_outbox_pb.ts';
import {
  AdminArchiveGrowthProgramRequestSchema,
  AdminArchiveGrowthProgramResponseSchema,
  AdminCreateGrowthProgramRequestSchema,
  AdminCreateGrowthProgramResponseSchema,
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
import {
  type GrowthProgram,
  GrowthProgramSchema,
  GrowthProgramStatus,
} from '#schema/vorlane/growth/v1/program_pb.ts';
import { ReferralSettlementStatus } from '#schema/vorlane/growth/v1/referral_pb.ts';
import { RewardClaimStatus } from '#schema/vorlane/growth/v1/reward_claim_pb.ts';
import { GrowthLedgerSource } from '#schema/vorlane/growth/v1/ledger_pb.ts';
import type { ApiRequest, Route } from '../core/routeTypes.ts';
import type { Controller } from '../controller.ts';
import { isWithin } from '../core/days.ts';
import { read, reply, required } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import { HttpError } from '../core/httpError.ts';
import { growthNow } from '../growth/days.ts';
import { Ledger } from '../growth/ledger.ts';
import { allPrograms, currentProgram, programsOf } from '../growth/programs.ts';
import { Referrals } from '../growth/referrals.ts';
import { accountsOf } from '../signin/accounts.ts';
import { Administrators } from './administrators.ts';

const { DRAFT, PUBLISHED, ARCHIVED } = GrowthProgramStatus;

/**
 * Keeps administrators from overwriting each other's changes. If two of them read version 3, the
 * first to save makes it 4, and the second, who still sends 3, gets a 409.
 */
function expectVersion({ version }: { version: bigint }, expected: bigint) {
  if (version !== expected)
    throw new HttpError(409, 'GROWTH_VERSION_CONFLICT', 'The record has changed since you read it');
}

/** Returns what is wrong with a programme: new users would have no level, or a level refers to an unknown reward. */
function issuesOf({ levels, levelRewards, rewards }: GrowthProgram) {
  // The level has to be active as well: an inactive one at 0 XP doesn't give new users a level.
  const hasStart = levels.some(({ active, requiredXp }) => active && requiredXp === 0n);
  const start = { code: 'FIRST_LEVEL', path: 'levels', message: 'No level begins at 0 XP' };
  const remainingIds = rewards.map(({ rewardId }) => rewardId);
  // Reports each broken reference with its position. If only the second entry names a missing
  // reward, the one issue has the path `level_rewards[1]`. Inactive entries are checked too.
  const lost = levelRewards.flatMap(({ rewardId }, index) =>
    remainingIds.includes(rewardId)
      ? []
      : [{ code: 'REWARD', path: `level_rewards[${index}]`, message: `No reward is ${rewardId}` }],
  );
  return hasStart ? lost : [start, ...lost];
}

/** Handles administrators' requests for growth programmes, points, rewards and referrals. */
export const adminGrowth: Controller = (context) => {
  const { state } = context;
  const administrators = new Administrators(state);
  const programs = programsOf(context);
  const ledger = new Ledger(context);
  const referrals = new Referrals(context);

  // Finds the programme named in the path. Handlers that change it pass the version the
  // administrator last saw; without `expected`, as for reading, no version is compared.
  function get({ params }: ApiRequest, expected?: bigint) {
    const program = allPrograms(context).find(({ programId }) => programId === params.id);
    if (!program)
      throw new HttpError(404, 'GROWTH_PROGRAM_NOT_FOUND', 'There is no such programme');
    if (expected !== undefined) expectVersion(program, expected);
    return program;
  }

  // Compares ids, because stored changes produce new objects for the same programme.
  const isInForce = ({ programId }: GrowthProgram) =>
    currentProgram(context).programId === programId;

  // All writes of programmes go through here, so `updatedAt` can't be forgotten. The caller works
  // out the version: 1 for a new programme, otherwise the current one plus 1.
  const put = (program: GrowthProgram, version: bigint) =>
    programs.put(program.programId, { ...program, version, updatedAt: timestampNow() });

  /** Returns a signature which proves that this content of the programme was validated. */
  const tokenFor = ({ levels, tasks, rewards, levelRewards }: GrowthProgram) => {
    // Copies only the four parts that decide levels and rewards. A new title, start or version
    // therefore leaves the signature valid, while any change to a level, task or reward calls for
    // validation again. Building a fresh message also gives sent and stored programmes the same
    // JSON form.
    const content = create(GrowthProgramSchema, { levels, tasks, rewards, levelRewards });
    // The first argument names the purpose, which keeps this signature from counting as one made
    // for something else, such as an access token.
    return state.sign('growth programme', JSON.stringify(toJson(GrowthProgramSchema, content)));
  };

  function list(call: ApiRequest) {
    const { includeArchived, page: pageRequest } = read(AdminListGrowthProgramsRequestSchema, call);
    const shown = allPrograms(context).filter(
      ({ status }) => includeArchived || status !== ARCHIVED,
    );
    const { page, pageInfo } = cursorPage(shown, pageRequest);
    return reply(AdminListGrowthProgramsResponseSchema, { programs: page, page: pageInfo });
  }

  function add(call: ApiRequest) {
    const { program } = read(AdminCreateGrowthProgramRequestSchema, call);
    const programId = `program-${state.nextId('growth_program')}`;
    // The id and status come after the spread, so a request can't choose its own id or create a
    // programme that is already published.
    const draft = { ...required(program, 'program'), programId, status: DRAFT };
    const made = put({ ...draft, createdAt: timestampNow() }, 1n);
    return reply(AdminCreateGrowthProgramResponseSchema, { program: made });
  }

  function update(call: ApiRequest) {
    const request = read(AdminUpdateGrowthProgramRequestSchema, call);
    // Fails with 404 or 409 before the new content is looked at.
    const currentProgram = get(call, request.expectedVersion);
    const { programId, status, createdAt, version } = currentProgram;
    const content = required(request.program, 'program');
    // Changes to a published programme apply at once, so refuse invalid ones.
    if (status === PUBLISHED && issuesOf(content).length > 0)
      throw new HttpError(
        400,
        'GROWTH_PROGRAM_INVALID',
        'The programme has faults, so it cannot stay published',
      );
    // Only `publish` sets the start of a published programme.
    const effectiveAt = status === PUBLISHED ? currentProgram.effectiveAt : content.effectiveAt;
    // The stored values override those in the request. Version 4 becomes 5 even if the content is
    // the same.
    const changed = put({ ...content, programId, status, createdAt, effectiveAt }, version + 1n);
    return reply(AdminUpdateGrowthProgramResponseSchema, { program: changed });
  }

  // Checks the programme in the request, not the stored one, and stores nothing. To publish, an
  // administrator has to save the same content, since `publish` compares the signature with what
  // is stored.
  function validate(call: ApiRequest) {
    const { program } = read(AdminValidateGrowthProgramRequestSchema, call);
    const issues = issuesOf(required(program, 'program'));
    const valid = issues.length === 0;
    const validationToken = valid ? tokenFor(program!) : '';
    return reply(AdminValidateGrowthProgramResponseSchema, {
      validation: { valid, issues, validationToken },
    });
  }

  // Estimates what users could claim under this programme with the XP they have now. It changes
  // nothing and goes through all accounts.
  function impact(call: ApiRequest) {
    const { levels, levelRewards, tasks } = get(call);
    const users = accountsOf(state).all();
    const claimable = users.map(({ id }) => {
      const totalXp = ledger.total(id);
      const reached = levels.filter(({ active, requiredXp }) => active && requiredXp <= totalXp);
      // Without any level reached, `Math.max` gets no arguments and gives `-Infinity`, so no
      // reward counts for that user.
      const highest = Math.max(...reached.map(({ level }) => level));
      const isNew = ({ bindingId }: { bindingId: string }) =>
        !ledger.claims.find(id, `claim-${id}-${bindingId}`);
      // With levels 1, 2 and 3 at 0, 100 and 300 XP, a user with 120 XP has reached level 2.
      // Active rewards for levels 1 and 2 that must be claimed count, so the result is 2, or 1 if
      // one of them has a claim already.
      return levelRewards.filter(
        (binding) =>
          binding.active && binding.claimRequired && binding.level <= highest && isNew(binding),
      ).length;
    });
    return reply(AdminGetGrowthPublishImpactResponseSchema, {
      impact: {
        affectedUsers: BigInt(users.length),
        newClaimableRewards: BigInt(claimable.reduce((sum, count) => sum + count, 0)),
        activeTasks: tasks.filter(({ active }) => active).length,
      },
    });
  }

  function publish(call: ApiRequest) {
    const request = read(AdminPublishGrowthProgramRequestSchema, call);
    const program = get(call, request.expectedVersion);
    // Signs the stored content again and compares. Content that was changed after validation gives
    // another signature, so it has to be validated once more. This is also why faults aren't
    // looked for here.
    if (request.validationToken !== tokenFor(program))
      throw new HttpError(
        412,
        'GROWTH_VALIDATION_REQUIRED',
        'Validate the current content of the programme first',
      );
    // Without a start in the request, the programme starts at once.
    const effectiveAt = request.effectiveAt ?? timestampNow();
    const isLater = timestampDate(effectiveAt) > growthNow(context);
    // Refuse to postpone a programme that is in force: until the new start, its users would fall back to an older
    // programme.
    if (isLater && isInForce(program))
      throw new HttpError(
        409,
        'GROWTH_PROGRAM_IN_FORCE',
        'The programme is in force. Publish another programme for a later start',
      );
    const published = put({ ...program, status: PUBLISHED, effectiveAt }, program.version + 1n);
    return reply(AdminPublishGrowthProgramResponseSchema, { program: published });
  }

  function archive(call: ApiRequest) {
    const { expectedVersion } = read(AdminArchiveGrowthProgramRequestSchema, call);
    const program = get(call, expectedVersion);
    const { programId } = program;
    // Asks what would be in force if this programme were gone. If the answer isn't one of the
    // remaining programmes, users would be left without a stored one, so archiving is refused.
    // Programmes not in force can be archived freely.
    const others = allPrograms(context).filter((each) => each.programId !== programId);
    if (isInForce(program) && !others.includes(currentProgram(context, others)))
      throw new HttpError(
        409,
        'GROWTH_PROGRAM_IN_FORCE',
        'The programme is in force. Publish another programme first',
      );
    const archived = put({ ...program, status: ARCHIVED }, program.version + 1n);
    return reply(AdminArchiveGrowthProgramResponseSchema, { program: archived });
  }

  function metrics(call: ApiRequest) {
    // What remains in `span` after the programme id holds the limits of the period.
    const { programId: wantedId, ...span } = read(AdminGetGrowthMetricsRequestSchema, call);
    const isMeant = ({ programId }: { programId: string }) => !wantedId || programId === wantedId;
    const entries = ledger.entries
      .all()
      .map(({ item }) => item)
      .filter((entry) => isMeant(entry) && isWithin(span, entry.createdAt));
    // Claims count by the time they became claimable, not by when they were claimed or fulfilled.
    const claims = ledger.claims
      .all()
      .filter(({ item }) => isMeant(item) && isWithin(span, item.claimableAt));
    // Adds up signed amounts, so corrections lower the value: entries of 50 and -20 give a count
    // of 2 and a value of 30. The start value `0n` also covers a period without entries.
    const value = entries.reduce((sum, { xpDelta }) => sum + xpDelta, 0n);
    // Referrals are counted by period alone; the wanted programme doesn't narrow them.
    const friends = referrals.collection
      .all()
      .filter(({ item }) => isWithin(span, item.boundAt)).length;
    return reply(AdminGetGrowthMetricsResponseSchema, {
      metrics: [
        { name: 'ledger_entries', count: BigInt(entries.length), value },
        { name: 'reward_claims', count: BigInt(claims.length) },
        { name: 'referrals', count: BigInt(friends) },
      ],
    });
  }

  function listReferrals(call: ApiRequest) {
    const request = read(AdminListGrowthReferralsRequestSchema, call);
    const { inviterUserId, inviteeUserId, status, sourceType } = request;
    // Empty criteria, such as user id 0 or an unspecified status, match everything. The given ones
    // must all hold.
    const found = referrals.collection
      .all()
      .map(({ item }) => item)
      .filter(
        (referral) =>
          (!inviterUserId || referral.inviterUserId === inviterUserId) &&
          (!inviteeUserId || referral.inviteeUserId === inviteeUserId) &&
          (!status || referral.settlementStatus === status) &&
          (!sourceType || referral.sourceType === sourceType) &&
          isWithin(request, referral.boundAt),
      );
    const { page, pageInfo } = cursorPage(found, request.page);
    return reply(AdminListGrowthReferralsResponseSchema, { referrals: page, page: pageInfo });
  }

  /** Freezes or unfreezes a referral. A frozen referral earns no more rewards, but keeps those already paid. */
  function freeze(call: ApiRequest) {
    const request = read(AdminFreezeGrowthReferralRequestSchema, call);
    const id = call.params.id!;
    // Referrals are stored under the inviter, so that user has to be found before the record can
    // be read or written.
    const inviter = referrals.collection.ownerOf(id) ?? 0;
    const referral = referrals.collection.get(inviter, id);
    expectVersion(referral, request.expectedVersion);
    const { SETTLED, PENDING, FROZEN } = ReferralSettlementStatus;
    // Unfreezing needs no memory of the former status, as `qualifiedAt` tells it: a referral that
    // had qualified returns to settled, any other to pending.
    const open = referral.qualifiedAt ? SETTLED : PENDING;
    const settlementStatus = request.freeze ? FROZEN : open;
    const version = referral.version + 1n;
    const changed = referrals.collection.put(inviter, id, {
      ...referral,
      settlementStatus,
      version,
    });
    administrators.note(call.uid, inviter, 'growth.referral.freeze', id, request.reason);
    return reply(AdminFreezeGrowthReferralResponseSchema, { referral: changed });
  }

  function listLedger(call: ApiRequest) {
    const request = read(AdminListGrowthLedgerRequestSchema, call);
    // Criteria that are left out match everything. The reversal after filtering puts the latest
    // entries on the first page.
    const found = ledger.entries
      .all()
      .map(({ item }) => item)
      .filter(
        ({ userId, programId, source, createdAt }) =>
          (!request.userId || userId === request.userId) &&
          (!request.programId || programId === request.programId) &&
          (!request.source || source === request.source) &&
          isWithin(request, createdAt),
      )
      .reverse();
    const { page, pageInfo } = cursorPage(found, request.page);
    return reply(AdminListGrowthLedgerResponseSchema, { entries: page, page: pageInfo });
  }

  function adjust(call: ApiRequest) {
    const { xpDelta, reason } = read(AdminAdjustUserXpRequestSchema, call);
    const user = accountsOf(state).get(call.params.id!)?.id;
    if (user === undefined) throw new HttpError(404, 'USER_NOT_FOUND', 'There is no such user');
    // A deduction may bring the total to exactly 0 but not below. With 50 points, -50 is accepted
    // and -60 gives a 409.
    if (ledger.total(user) + Number(xpDelta) < 0)
      throw new HttpError(409, 'GROWTH_XP_TOO_LOW', 'The user has fewer points than that');
    const gift = { xp: Number(xpDelta), source: GrowthLedgerSource.TASK, adjustment: true };
    // The running number gives each adjustment its own key, so two equal ones for the same user
    // stay apart.
    ledger.give(user, `adjustment ${state.nextId('growth_adjustment')}`, [gift]);
    administrators.note(call.uid, user, 'growth.xp.adjust', String(xpDelta), reason);
    // Read after `give`, so the level includes the adjustment and the last entry of the user is
    // the one just made.
    return reply(AdminAdjustUserXpResponseSchema, {
      level: ledger.progress(user),
      entry: ledger.entries.of(user).at(-1),
    });
  }

  function listClaims(call: ApiRequest) {
    const request = read(AdminListGrowthRewardClaimsRequestSchema, call);
    const { userId, rewardId, status } = request;
    // A claim can lack its reward. Such a claim appears only if the request asks for no particular
    // reward.
    const found = ledger.claims
      .all()
      .map(({ item }) => item)
      .filter(
        (claim) =>
          (!userId || claim.userId === userId) &&
          (!rewardId || claim.reward?.rewardId === rewardId) &&
          (!status || claim.status === status) &&
          isWithin(request, claim.claimableAt),
      );
    const { page, pageInfo } = cursorPage(found, request.page);
    return reply(AdminListGrowthRewardClaimsResponseSchema, { claims: page, page: pageInfo });
  }

  function fulfill(call: ApiRequest) {
    const request = read(AdminUpdateGrowthRewardFulfillmentRequestSchema, call);
    // An unspecified status is also what a request without one contains. It is refused here,
    // because the status below is stored as it comes.
    if (request.status === RewardClaimStatus.UNSPECIFIED)
      throw new HttpError(
        400,
        'GROWTH_CLAIM_STATUS_REQUIRED',
        'The request needs the new status of the reward',
      );
    const id = call.params.id!;
    // Claims are stored under the user who earned them, who isn't the caller.
    const owner = ledger.claims.ownerOf(id) ?? 0;
    const claim = ledger.claims.get(owner, id);
    expectVersion(claim, request.expectedVersion);
    const isDone = request.status === RewardClaimStatus.FULFILLED;
    // Note, reference and time are replaced together with the status. Moving a claim from
    // fulfilled to another status therefore clears `fulfilledAt`, and fulfilling it again sets a
    // new time.
    const changed = ledger.claims.put(owner, id, {
      ...claim,
      status: request.status,
      fulfillmentNote: request.note,
      externalReference: request.externalReference,
      fulfilledAt: isDone ? timestampNow() : undefined,
      version: claim.version + 1n,
    });
    return reply(AdminUpdateGrowthRewardFulfillmentResponseSchema, { claim: changed });
  }

  const calls: Route[] = [
    ['GET', '/admin/growth/programs', 'user', list],
    ['POST', '/admin/growth/programs', 'user', add],
    ['POST', '/admin/growth/programs:validate', 'user', validate],
    ['PUT', '/admin/growth/programs/{id}', 'user', update],
    ['GET', '/admin/growth/programs/{id}/versions/{version}:impact', 'user', impact],
    ['POST', '/admin/growth/programs/{id}:publish', 'user', publish],
    ['POST', '/admin/growth/programs/{id}:archive', 'user', archive],
    ['GET', '/admin/growth/metrics', 'user', metrics],
    ['GET', '/admin/growth/referrals', 'user', listReferrals],
    ['POST', '/admin/growth/referrals/{id}:freeze', 'user', freeze],
    ['GET', '/admin/growth/ledger', 'user', listLedger],
    ['POST', '/admin/growth/users/{id}:adjust-xp', 'user', adjust],
    ['GET', '/admin/growth/reward-claims', 'user', listClaims],
    ['POST', '/admin/growth/reward-claims/{id}:fulfill', 'user', fulfill],
    // Growth events are processed at once, so there are never failed events to list or retry.
    [
      'GET',
      '/admin/growth/outbox/dead-letters',
      'user',
      () => reply(AdminListGrowthOutboxDeadLettersResponseSchema),
    ],
    [
      'POST',
      '/admin/growth/outbox/{id}:retry',
      'user',
      () => reply(AdminRetryGrowthOutboxResponseSchema),
    ],
  ];
  // Guards the whole list at once, so a route added to `calls` can't miss the permission check.
  return { calls: calls.map((call) => administrators.guard(call, 'growth.manage')) };
};
