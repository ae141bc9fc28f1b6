/*
 * Serves the growth home page, check-ins, shares, reward claims and feedback messages. Check-ins,
 * shares and processed moments all pass through countAction, which notes the action, asks which
 * tasks are now due, and has the ledger store the points and open new rewards. Moments arrive
 * through a hook of the processor instead of a request, and a long enough recording also qualifies
 * the user's invitation. The helper objects are built on the same context, so they work on the
 * same stored data.
 */
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { fromJson, toJson } from '#schema/runtime.ts';
import {
  AcknowledgeFeedbackResponseSchema,
  ListGrowthFeedbackRequestSchema,
  ListGrowthFeedbackResponseSchema,
} from '#schema/vorlane/growth/v1/feedback_pb.ts';
import { GetGrowthHomeResponseSchema } from '#schema/vorlane/growth/v1/home_pb.ts';
import { type GrowthReward, GrowthRewardSchema } from '#schema/vorlane/growth/v1/program_pb.ts';
import { ClaimRewardResponseSchema } from '#schema/vorlane/growth/v1/reward_claim_pb.ts';
import { PublicGrowthRewardSchema } from '#schema/vorlane/growth/v1/reward_pb.ts';
import {
  CheckInResponseSchema,
  RecordExternalShareRequestSchema,
  RecordExternalShareResponseSchema,
} from '#schema/vorlane/growth/v1/settlement_pb.ts';
import type { Controller } from '../controller.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { Links } from '../sharing/links.ts';
import { type CountedAction, aboutMoment, Actions, dayOf } from './actions.ts';
import { dayNumber, growthNow } from './days.ts';
import { asUserSees, Ledger } from './ledger.ts';
import { program } from './program.ts';
import { Referrals } from './referrals.ts';
import { Tasks } from './tasks.ts';

/**
 * Converts through JSON, where both messages use the same field names. The lenient option lets the
 * fields that the public message lacks be dropped instead of causing an error.
 */
const rewardAsUserSees = (reward: GrowthReward) =>
  fromJson(PublicGrowthRewardSchema, toJson(GrowthRewardSchema, reward), { lenient: true });

/** An invitation is rewarded after the friend has made a recording of at least this length. */
const leastSeconds = 10;

/** Number of ledger entries that the client gets. The client also uses these entries to find the days of check-ins. */
const recentEntries = 100;

/**
 * Handles requests for the growth programme, in which actions earn points, points lead to levels, and levels give
 * rewards.
 */
export const growth: Controller = (context) => {
  const actions = new Actions(context);
  const ledger = new Ledger(context);
  const tasks = new Tasks(context);
  const referrals = new Referrals(context);
  const links = new Links(context);

  /** Stores an action and gives the points for it. A repeated action earns nothing, but is no error. */
  function countAction(
    uid: number,
    kind: CountedAction['kind'],
    id: string,
    fields?: Partial<CountedAction>,
  ) {
    // The kind and id together identify an action, so the id decides what counts as a repeat. The
    // action is noted before the due tasks are worked out.
    const isNew = actions.note(uid, kind, id, fields);
    // The ledger is called with an empty list for a repeat too, because it also opens rewards that
    // have become available and returns the current totals.
    const settlement = ledger.give(uid, `${kind} ${id}`, isNew ? tasks.due(uid) : []);
    return { ...settlement, tasks: tasks.progress(uid) };
  }

  // Processing the same moment again uses the same id, so it gives no second set of points.
  context.processor.whenDone.push((uid, id) => {
    const fields = aboutMoment(context, uid, id);
    countAction(uid, 'moment', String(id), fields);
    // A recording of exactly 10 seconds qualifies and one of 9 doesn't. Notes are excluded first
    // because they need not have a length.
    if (fields.form !== 'note' && fields.seconds! >= leastSeconds) referrals.qualify(uid);
  });

  function home({ uid, headers }: ApiRequest) {
    // Reading the home page can write data: claims for newly available rewards are created first,
    // so that the list of rewards below includes them.
    ledger.openGifts(uid);
    const { programId, version, levels, levelRewards, rewards } = program;
    const today = dayNumber(growthNow(context));
    // The ledger is cut to its last 100 entries and then reversed, so the latest stored entry
    // comes first. The catalogue leaves out rewards that are no longer active.
    return reply(GetGrowthHomeResponseSchema, {
      home: {
        programId,
        programVersion: version,
        level: ledger.progress(uid),
        streakDays: ledger.streak(uid),
        tasks: tasks.progress(uid),
        rewards: ledger.claims.of(uid).map(asUserSees),
        recentLedger: ledger.entries.of(uid).slice(-recentEntries).reverse(),
        referral: referrals.summary(uid, headers.host!),
        checkedInToday: actions.of(uid, 'check-in').some((action) => dayOf(action) === today),
        levels,
        rewardCatalog: rewards.filter(({ active }) => active).map(rewardAsUserSees),
        levelRewards,
      },
    });
  }

  function checkIn({ uid }: ApiRequest) {
    // The day number is the id of the action, so a second check-in on the same day of the growth
    // clock is a repeat.
    const today = String(dayNumber(growthNow(context)));
    return reply(CheckInResponseSchema, { settlement: countAction(uid, 'check-in', today) });
  }

  /** Gives points for sharing a moment. Throws if the request doesn't contain an existing link to the moment. */
  function share(call: ApiRequest) {
    const { uid } = call;
    const { momentId, channel, shareToken } = read(RecordExternalShareRequestSchema, call);
    // Looks among the user's own links to this moment, so a token for another moment or from
    // another user is refused before anything is stored.
    if (!links.of(uid, String(momentId)).some(({ token }) => token === shareToken))
      throw new HttpError(404, 'SHARE_NOT_FOUND', 'The moment has no such link');
    const day = dayNumber(growthNow(context));
    // The id allows one reward per moment, channel and day. Sharing moment 1 by the same channel
    // twice in a day counts once, while another channel or the next day counts again.
    const settlement = countAction(uid, 'share', `${momentId} ${channel} ${day}`, { channel });
    return reply(RecordExternalShareResponseSchema, { settlement });
  }

  const claim = ({ uid, params }: ApiRequest) =>
    reply(ClaimRewardResponseSchema, { claim: asUserSees(ledger.claim(uid, params.id!)) });

  function listFeedback(call: ApiRequest) {
    const { unreadOnly, page: pageRequest } = read(ListGrowthFeedbackRequestSchema, call);
    // Without the unread filter, every message of the user is kept. A message counts as unread as
    // long as it has no readAt.
    const all = ledger.feedback.of(call.uid).filter(({ readAt }) => !unreadOnly || !readAt);
    const { page, pageInfo } = cursorPage(all, pageRequest);
    return reply(ListGrowthFeedbackResponseSchema, { feedback: page, page: pageInfo });
  }

  function acknowledge({ uid, params }: ApiRequest) {
    const feedback = ledger.feedback.get(uid, params.id!);
    // Acknowledging a message again keeps the time of the first acknowledgement.
    const readAt = feedback.readAt ?? timestampNow();
    ledger.feedback.put(uid, params.id!, { ...feedback, readAt });
    return reply(AcknowledgeFeedbackResponseSchema, { acknowledgedAt: readAt });
  }

  return {
    calls: [
      ['GET', '/growth/home', 'user', home],
      ['POST', '/growth/check-in', 'user', checkIn],
      ['POST', '/growth/external-share', 'user', share],
      ['POST', '/growth/rewards/{id}:claim', 'user', claim],
      ['GET', '/growth/feedback', 'user', listFeedback],
      ['POST', '/growth/feedback/{id}:acknowledge', 'user', acknowledge],
    ],
  };
};
