/*
 * Converts the messages of the growth service into plain records with snake_case names, words
 * instead of enum numbers, and ISO texts instead of timestamps. `mapUserActivity` works from the
 * outside in: an activity maps its milestones, and these map their condition, benefits and grants.
 * Missing ids, names or benefits of a grant throw, whereas unknown enum values and kinds become
 * "unspecified", so a newer service doesn't break the page. The record types are derived from
 * these functions, so a changed field changes the types everywhere.
 */
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type ActivityBenefit,
  type ActivityMilestone,
  ActivityReferralTrigger,
  BenefitDelivery,
  BenefitRecipient,
  type MilestoneCompletion,
  MomentAction,
  type ThemeBenefit,
} from '#schema/vorlane/growth/v1/activity_milestone_pb.ts';
import {
  type ActivityGrant,
  ActivityGrantStatus,
  ActivityStatus,
  MilestoneStatus,
  type UserActivity,
  type UserActivityMilestone,
} from '#schema/vorlane/growth/v1/activity_pb.ts';
import { invalidReply, timestampToIso } from '#transport/calls/replyChecks.ts';

/**
 * Gives a word even for a number that this schema doesn't know, so callers can compare words
 * without a check for undefined.
 */
const wordOf = <Type extends Record<string, string | number>>(
  type: Type,
  value: number,
): WordOf<Type> | 'unspecified' => enumWord(type, value) ?? 'unspecified';

/** Returns undefined if the service doesn't say how long the theme can be used. */
function mapValidity({ validity }: ThemeBenefit) {
  if (!validity) return undefined;
  const { expiry } = validity;
  switch (expiry.case) {
    case 'validDays':
      return { kind: 'valid_days', days: expiry.value } as const;
    case 'expiresAt':
      return { kind: 'expires_at', expires_at: timestampToIso(expiry.value) } as const;
    // A validity without an expiry counts as permanent. This differs from a missing validity,
    // about which nothing is shown.
    default:
      return { kind: 'permanent' } as const;
  }
}

/**
 * Only themes keep their details. Other benefits still have a name and description, but
 * `activityBenefitText` returns an empty text for them.
 */
const mapBenefit = ({ benefit, ...about }: ActivityBenefit) => ({
  benefit_id: about.benefitId,
  name: about.name,
  description: about.description,
  recipient: wordOf(BenefitRecipient, about.recipient),
  delivery: wordOf(BenefitDelivery, about.delivery),
  specification:
    benefit.case === 'theme'
      ? ({
          kind: 'theme',
          theme_id: benefit.value.themeId,
          validity: mapValidity(benefit.value),
        } as const)
      : ({ kind: 'unspecified' } as const),
});

export function mapActivityGrant(grant?: ActivityGrant) {
  // An empty id counts as missing. Because milestones map their grants with this function, one
  // incomplete grant rejects the whole activity.
  if (!grant?.grantId || !grant.benefit) throw invalidReply('activity grant is incomplete');
  return {
    grant_id: grant.grantId,
    benefit: mapBenefit(grant.benefit),
    status: wordOf(ActivityGrantStatus, grant.status),
    claim_deadline: timestampToIso(grant.claimDeadline),
    granted_at: timestampToIso(grant.grantedAt),
  };
}

/** Converts the condition of a milestone: an action, how often it is required, and on how many different days. */
function mapCompletion(completion?: MilestoneCompletion) {
  // A milestone without a condition gets the kind "unspecified" and zero for both counts, so
  // readers never have to check for a missing `completion`.
  const { condition, targetCount = 0, distinctLocalDays = 0 } = completion ?? {};
  const often = { target_count: targetCount, distinct_local_days: distinctLocalDays };
  switch (condition?.case) {
    // `as const` keeps each `kind` as a literal type. TypeScript can then tell the variants apart,
    // and allows `actions` or `trigger` only after a check of `kind`.
    case 'checkIn':
      return { kind: 'check_in', ...often } as const;
    case 'moment': {
      const { actions, minDurationSeconds, requireSummary } = condition.value;
      return {
        kind: 'moment',
        ...often,
        actions: actions.map((action) => wordOf(MomentAction, action)),
        min_duration_seconds: minDurationSeconds,
        require_summary: requireSummary,
      } as const;
    }
    case 'ai':
      return { kind: 'ai_question', ...often } as const;
    case 'referral':
      return {
        kind: 'referral',
        ...often,
        trigger: wordOf(ActivityReferralTrigger, condition.value.trigger),
        qualify_within_days: condition.value.qualifyWithinDays,
      } as const;
    // Covers both a missing condition and one that this code doesn't know. `isStageOpen` returns
    // false for this kind, whatever the status is.
    default:
      return { kind: 'unspecified', ...often } as const;
  }
}

function mapMilestone(milestone?: ActivityMilestone) {
  // Protobuf reads an absent text as empty, so these checks reject both absent and empty values.
  if (!milestone?.milestoneId || !milestone.name)
    throw invalidReply('activity milestone is incomplete');
  return {
    milestone_id: milestone.milestoneId,
    sequence: milestone.sequence,
    name: milestone.name,
    description: milestone.description,
    opens_on_day: milestone.availability?.opensOnDay,
    closes_after_day: milestone.availability?.closesAfterDay,
    completion: mapCompletion(milestone.completion),
    benefits: milestone.benefits.map(mapBenefit),
  };
}

/**
 * `distinct_local_days` here belongs to the user's progress. The field of the same name in
 * `milestone.completion` belongs to the condition, so don't mix them up.
 */
const mapMilestoneProgress = (progress: UserActivityMilestone) => ({
  milestone: mapMilestone(progress.milestone),
  status: wordOf(MilestoneStatus, progress.status),
  current_count: progress.currentCount,
  distinct_local_days: progress.distinctLocalDays,
  completed_at: timestampToIso(progress.completedAt),
  grants: progress.grants.map(mapActivityGrant),
});

/** Converts a campaign, with the user's progress in each milestone. */
export function mapUserActivity(activity?: UserActivity) {
  const { campaignId, templateRef, name } = activity ?? {};
  // `!activity` looks redundant after the check of `campaignId`, but TypeScript needs it to know
  // that `activity` is defined below.
  if (!activity || !campaignId || !templateRef?.templateId || !name)
    throw invalidReply('user activity is incomplete');
  // The version is a 64-bit integer, so it is turned into text directly to keep all digits. An
  // empty cycle key becomes undefined, so that there is only one way to say that there is none.
  return {
    cycle_key: activity.cycleKey || undefined,
    next_cycle_at: timestampToIso(activity.nextCycleAt),
    campaign_id: campaignId,
    template_id: templateRef.templateId,
    template_version: String(templateRef.version),
    name,
    description: activity.description,
    status: wordOf(ActivityStatus, activity.status),
    enrolled_at: timestampToIso(activity.enrolledAt),
    started_at: timestampToIso(activity.startedAt),
    ends_at: timestampToIso(activity.endsAt),
    milestones: activity.milestones.map(mapMilestoneProgress),
  };
}

export type UserActivityRecord = ReturnType<typeof mapUserActivity>;
export type ActivityMilestoneProgress = UserActivityRecord['milestones'][number];
export type ActivityGrantRecord = ReturnType<typeof mapActivityGrant>;
export type ActivityBenefitRecord = ActivityGrantRecord['benefit'];
export type MilestoneCompletionRecord = ActivityMilestoneProgress['milestone']['completion'];
