import { timestampNow } from '@bufbuild/protobuf/wkt';
import { fromJson, toJson } from '#schema/runtime.ts';
import {
  AcknowledgeFeedbackResponseSchema,
  ListGrowthFeedbackRequestSchema,
  ListGrowthFeedbackResponseSchema,
} from '#schema/vorlane/growth/v1/feedback_pb.ts';
import { GetGrowthHomeResponseSchema } from '#schema/vorlane/growth/v1/home_pb.ts';
import { type GrowthReward, GrowthRewardSchema } from '#schema/vorlane/growth/v1/program_pb.ts';
import { PublicGrowthRewardSchema } from '#schema/vorlane/growth/v1/reward_pb.ts';
import { ClaimRewardResponseSchema } from '#schema/vorlane/growth/v1/reward_claim_pb.ts';
import {
  CheckInResponseSchema,
  RecordExternalShareRequestSchema,
  RecordExternalShareResponseSchema,
} from '#schema/vorlane/growth/v1/settlement_pb.ts';
import type { Asked, Family } from '../ground/calls.ts';
import { read, reply } from '../ground/messages.ts';
import { cursorPage } from '../ground/pages.ts';
import { Refusal } from '../ground/refusal.ts';
import { Links } from '../sharing/links.ts';
import { type Action, aboutMoment, Actions, dayOf } from './actions.ts';
import { dayNumber, growthNow } from './days.ts';
import { asUserSees, Ledger } from './ledger.ts';
import { currentProgram } from './programs.ts';
import { Referrals } from './referrals.ts';
import { Tasks } from './tasks.ts';

const rewardAsUserSees = (reward: GrowthReward) =>
  fromJson(PublicGrowthRewardSchema, toJson(GrowthRewardSchema, reward), { lenient: true });

/** How long the first recording of an invited friend has to be. */
const leastSeconds = 10;

/** How much of the ledger the client shows, and reads the days of the check-ins from. */
const recentEntries = 100;

/** The growth programme: what users do earns points, points make levels, and levels give something. */
export const growth: Family = (ground) => {
  const actions = new Actions(ground);
  const ledger = new Ledger(ground);
  const tasks = new Tasks(ground);
  const referrals = new Referrals(ground);
  const links = new Links(ground);

  /** What is done for the second time earns nothing, and is no fault. */
  function settle(uid: number, kind: Action['kind'], id: string, about?: Partial<Action>) {
    const isNew = actions.note(uid, kind, id, about);
    const given = ledger.give(uid, `${kind} ${id}`, isNew ? tasks.due(uid) : []);
    return { ...given, tasks: tasks.progress(uid) };
  }

  ground.processor.whenDone.push((uid, id) => {
    const about = aboutMoment(ground, uid, id);
    settle(uid, 'moment', String(id), about);
    if (about.form !== 'note' && about.seconds! >= leastSeconds) referrals.qualify(uid);
  });

  function home({ uid, headers }: Asked) {
    ledger.openGifts(uid);
    const { programId, version, levels, levelRewards, rewards } = currentProgram(ground);
    const today = dayNumber(growthNow(ground));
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

  function checkIn({ uid }: Asked) {
    const today = String(dayNumber(growthNow(ground)));
    return reply(CheckInResponseSchema, { settlement: settle(uid, 'check-in', today) });
  }

  /** Only who has a link to the moment can have given it to somebody. */
  function share(asked: Asked) {
    const { uid } = asked;
    const { momentId, channel, shareToken } = read(RecordExternalShareRequestSchema, asked);
    if (!links.of(uid, String(momentId)).some(({ token }) => token === shareToken))
      throw new Refusal(404, 'SHARE_NOT_FOUND', 'No such link leads to the moment');
    const day = dayNumber(growthNow(ground));
    const settlement = settle(uid, 'share', `${momentId} ${channel} ${day}`, { channel });
    return reply(RecordExternalShareResponseSchema, { settlement });
  }

  const claim = ({ uid, params }: Asked) =>
    reply(ClaimRewardResponseSchema, { claim: asUserSees(ledger.claim(uid, params.id!)) });

  function listFeedback(asked: Asked) {
    const { unreadOnly, page: wanted } = read(ListGrowthFeedbackRequestSchema, asked);
    const all = ledger.feedback.of(asked.uid).filter(({ readAt }) => !unreadOnly || !readAt);
    const { page, pageInfo } = cursorPage(all, wanted);
    return reply(ListGrowthFeedbackResponseSchema, { feedback: page, page: pageInfo });
  }

  function acknowledge({ uid, params }: Asked) {
    const feedback = ledger.feedback.get(uid, params.id!);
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
