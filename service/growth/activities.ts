/*
 * Works out a user's progress in the sample activities from the recorded actions, anew for each
 * request; only grants of benefits are stored. `read` finds the first day that counts, measures
 * each milestone against the actions since then and collects the grants of completed ones. `list`,
 * `get` and `claim` all go through it, so merely looking at an activity can store automatic
 * grants.
 */
import { timestampFromDate, timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  type ActivityMilestone,
  ActivityMilestoneSchema,
  BenefitDelivery,
  type MilestoneCompletion,
  MomentAction,
} from '#schema/vorlane/growth/v1/activity_milestone_pb.ts';
import {
  ActivityGrantStatus,
  ActivityStatus,
  ClaimActivityBenefitResponseSchema,
  GetMyActivityResponseSchema,
  ListMyActivitiesResponseSchema,
  MilestoneStatus,
  UserActivitySchema,
} from '#schema/vorlane/growth/v1/activity_pb.ts';
import type { Controller } from '../controller.ts';
import { HttpError } from '../core/httpError.ts';
import { reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { type SampleActivity, sampleActivities } from '../sample/growth.ts';
import { accountsOf } from '../signin/accounts.ts';
import { type CountedAction, Actions, dayOf } from './actions.ts';
import { dayNumber, growthNow, startOfDay } from './days.ts';

/**
 * From the case of a milestone's condition to the kind of action it counts. A case that is not
 * listed gives undefined, which matches no action.
 */
const kinds: Record<string, CountedAction['kind']> = {
  checkIn: 'check-in',
  moment: 'moment',
  ai: 'question',
  referral: 'friend',
};
/**
 * Undefined stands for any form: `counts` then compares the action's form with itself.
 */
const forms = {
  [MomentAction.UNSPECIFIED]: undefined,
  [MomentAction.ANY_VALID]: undefined,
  [MomentAction.TEXT_NOTE_CREATED]: 'note',
  [MomentAction.AUDIO_IMPORTED]: 'import',
};

function counts({ condition }: MilestoneCompletion, action: CountedAction) {
  if (action.kind !== kinds[condition.case ?? '']) return false;
  if (condition.case !== 'moment') return true;
  const { actions, minDurationSeconds } = condition.value;
  const isMeant = actions.some((each) => (forms[each] ?? action.form) === action.form);
  // A moment without a length counts as 0 seconds. If the condition lists no actions, `isMeant` is
  // false and no moment counts.
  return isMeant && (action.seconds ?? 0) >= minDurationSeconds;
}

/** Returns the Monday of a day's week. Day 0, the first of January 1970, was a Thursday. */
const mondayOf = (day: number) => day - ((day + 3) % 7);

/** Returns the user's progress in a milestone. `day` is 1 on the first day of the activity. */
function progressIn(
  { availability, completion }: ActivityMilestone,
  actions: CountedAction[],
  day: number,
) {
  const { targetCount, distinctLocalDays } = completion!;
  const counted = actions.filter((action) => counts(completion!, action));
  const days = new Set(counted.map(dayOf)).size;
  function status() {
    // Comes first, so a milestone stays locked even if enough was done already. Those actions are
    // not lost: they count as soon as it opens.
    if (day < (availability?.opensOnDay ?? 1)) return MilestoneStatus.LOCKED;
    // Both goals must be met. With a target of 3 on 2 distinct days, three actions on one day
    // leave the milestone in progress, although `currentCount` already shows 3.
    if (counted.length >= targetCount && days >= distinctLocalDays)
      return MilestoneStatus.COMPLETED;
    return counted.length > 0 ? MilestoneStatus.IN_PROGRESS : MilestoneStatus.AVAILABLE;
  }
  // The numbers stop at their goals: 5 actions for a target of 3 are shown as 3.
  return {
    status: status(),
    currentCount: Math.min(counted.length, targetCount),
    distinctLocalDays: Math.min(days, distinctLocalDays),
  };
}

function activityStatus(milestones: { status: MilestoneStatus }[]) {
  const { AVAILABLE, COMPLETED, LOCKED } = MilestoneStatus;
  if (milestones.every(({ status }) => status === COMPLETED)) return ActivityStatus.COMPLETED;
  // One completed milestone is enough to put the activity in progress, even if all others are
  // still locked.
  const isUntouched = milestones.every(({ status }) => status === AVAILABLE || status === LOCKED);
  return isUntouched ? ActivityStatus.AVAILABLE : ActivityStatus.IN_PROGRESS;
}

/** Handles requests for activities. The milestones of an activity open day by day, and give benefits. */
export const activities: Controller = (context) => {
  const { state } = context;
  const actions = new Actions(context);
  /** Benefits that users have claimed or received automatically. */
  const granted = state.table<{ uid: number; at: string }>('growth_grant');

  function grant(uid: number, grantId: string) {
    const key = `${uid} ${grantId}`;
    // The first grant keeps its time, so this may be called on every read.
    if (!granted.get(key)) granted.put(key, { uid, at: growthNow(context).toISOString() });
  }

  // Whatever has not been granted is called claimable, so ask only about benefits of completed
  // milestones or right after `grant`.
  function grantOf(uid: number, grantId: string) {
    const at = granted.get(`${uid} ${grantId}`)?.at;
    const status = at ? ActivityGrantStatus.GRANTED : ActivityGrantStatus.CLAIMABLE;
    return { grantId, status, grantedAt: at ? timestampFromDate(new Date(at)) : undefined };
  }

  /** Returns the benefits of a completed milestone. Grants those that the user doesn't have to claim. */
  function grantsFor(
    uid: number,
    { benefits }: ActivityMilestone,
    activityId: string,
    cycleKey: string,
  ) {
    return benefits.map((benefit) => {
      // The cycle key of a weekly activity is part of the id, so the same benefit can be granted
      // anew each week.
      const grantId = [activityId, cycleKey, benefit.benefitId].filter(Boolean).join('.');
      // Must happen before `grantOf`, so that the same answer already shows the benefit as
      // granted.
      if (benefit.delivery === BenefitDelivery.AUTOMATIC) grant(uid, grantId);
      return { ...grantOf(uid, grantId), benefit, cycleKey };
    });
  }

  function read(uid: number, activity: SampleActivity) {
    const today = dayNumber(growthNow(context));
    const { createdAt } = accountsOf(state).get(uid)!;
    // A weekly activity begins on Monday, any other on the day the account was created. If today
    // is day 10, a Sunday, `mondayOf` gives 4: the activity is on its day 7 and ends when day 11
    // starts.
    const begin = activity.weekly ? mondayOf(today) : dayNumber(new Date(createdAt));
    const startedAt = timestampFromDate(startOfDay(begin));
    const end = activity.weekly ? timestampFromDate(startOfDay(begin + 7)) : undefined;
    const cycleKey = activity.weekly ? String(begin) : '';
    // Compares whole days, so what was done earlier on the first day counts too.
    const done = actions.of(uid).filter((action) => dayOf(action) >= begin);
    const milestones = activity.milestones.map((each, index) => {
      const milestone = create(ActivityMilestoneSchema, { ...each, sequence: index + 1 });
      const progress = progressIn(milestone, done, today - begin + 1);
      const isCompleted = progress.status === MilestoneStatus.COMPLETED;
      const grants = isCompleted ? grantsFor(uid, milestone, activity.id, cycleKey) : [];
      return { milestone, ...progress, grants };
    });
    return create(UserActivitySchema, {
      campaignId: activity.id,
      templateRef: { templateId: activity.id, version: 1n },
      name: activity.name,
      description: activity.description,
      enrolledAt: startedAt,
      startedAt,
      endsAt: end,
      nextCycleAt: end,
      cycleKey,
      status: activityStatus(milestones),
      milestones,
    });
  }

  function list({ uid, query }: ApiRequest) {
    const all = sampleActivities.map((activity) => read(uid, activity));
    // Filtered only after reading, because the status is known only then; automatic grants of
    // hidden activities are stored all the same.
    const shownActivities = all.filter(
      ({ status }) =>
        query.get('includeFinished') === 'true' || status !== ActivityStatus.COMPLETED,
    );
    // The real time, whereas progress and grants follow `growthNow`, which tests can move.
    const serverTime = timestampNow();
    return reply(ListMyActivitiesResponseSchema, { activities: shownActivities, serverTime });
  }

  function get({ uid, params }: ApiRequest) {
    const activity = sampleActivities.find(({ id }) => id === params.id);
    if (!activity)
      throw new HttpError(404, 'GROWTH_ACTIVITY_NOT_FOUND', 'There is no such activity');
    const serverTime = timestampNow();
    return reply(GetMyActivityResponseSchema, { activity: read(uid, activity), serverTime });
  }

  function claim({ uid, params }: ApiRequest) {
    // Looks only at what is completed now. A weekly benefit that was not claimed has another id
    // after Monday, and the old one is answered with 404.
    const found = sampleActivities
      .flatMap((activity) => read(uid, activity).milestones)
      .flatMap(({ grants }) => grants)
      .find(({ grantId }) => grantId === params.id);
    if (!found)
      throw new HttpError(404, 'GROWTH_GRANT_NOT_FOUND', 'There is nothing to claim here');
    grant(uid, found.grantId);
    // `found` was read before the grant and may still say claimable, so the fresh status and time
    // replace its own. Claiming again gives the same answer with the first time.
    const claimed = { ...found, ...grantOf(uid, found.grantId) };
    return reply(ClaimActivityBenefitResponseSchema, { grant: claimed });
  }

  return {
    calls: [
      ['GET', '/growth/activities', 'user', list],
      ['GET', '/growth/activities/{id}', 'user', get],
      ['POST', '/growth/activity-benefits/{id}:claim', 'user', claim],
    ],
  };
};
