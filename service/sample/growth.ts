/*
 * Defines the content of a growth programme as plain data: levels with tasks and rewards, two
 * activities made of milestones, and a referral offer. Short tuple tables and small helper
 * functions hold the parts that repeat, and the exported constants expand them into the shapes of
 * the generated protobuf schemas. The types are init shapes, so fields may be left out and nested
 * messages may be plain objects. Values written with `n`, such as XP amounts and versions, are
 * bigint, because plain numbers do not fit those fields.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import {
  type ActivityMilestoneSchema,
  ActivityReferralTrigger,
  BenefitDelivery,
  BenefitRecipient,
  MomentAction,
} from '#schema/vorlane/growth/v1/activity_milestone_pb.ts';
import type { GrowthProgramSchema } from '#schema/vorlane/growth/v1/program_pb.ts';
import {
  ReferralLegacyEligibility,
  ReferralLegacyPendingPolicy,
  ReferralLimitSubject,
  ReferralLimitWindow,
  type ReferralOfferSchema,
} from '#schema/vorlane/growth/v1/referral_offer_pb.ts';
import { GrowthRewardType } from '#schema/vorlane/growth/v1/reward_pb.ts';
import {
  GrowthRewardRecipient,
  GrowthTaskKind,
  GrowthTaskPeriod,
  ReferralQualificationTrigger,
} from '#schema/vorlane/growth/v1/task_pb.ts';

/**
 * Each tuple holds name, required XP and description. The position gives the level number, index +
 * 1, so 'Listener' is level 1 at 0 XP and 'Lighthouse' level 10 at 4200. Keep the thresholds
 * rising, and insert with care: a new row renumbers all later levels. The keepsakes are matched by
 * position too, from level 2: 'compass' has index 3 and belongs to level 5. Ten levels therefore
 * need nine keepsakes. `as const` keeps the tuple types; without it `name` would be typed as
 * string or number.
 */
const levels = [
  ['Listener', 0, 'Every conversation begins with an ear'],
  ['Storyteller', 60, 'What was said stays'],
  ['Note keeper', 160, 'A page for everything'],
  ['Thread finder', 320, 'One thing leads to another'],
  ['Path maker', 560, 'Where you have been shows where to go'],
  ['Stargazer', 900, 'The larger picture'],
  ['Bridge builder', 1400, 'People and what they said'],
  ['Guide', 2100, 'Others ask you'],
  ['Lore keeper', 3000, 'A year in conversations'],
  ['Lighthouse', 4200, 'Seen from far away'],
] as const;

/** Rewards for the levels from 2 on: id, name, and whether the user has to claim the reward. */
const keepsakes = [
  ['paper-boat', 'Paper boat', false],
  ['field-notes', 'Field notes', true],
  ['red-thread', 'Red thread', false],
  ['compass', 'Compass', true],
  ['star-chart', 'Star chart', false],
  ['footbridge', 'Footbridge', true],
  ['lantern', 'Lantern', false],
  ['almanac', 'Almanac', true],
  ['beacon', 'Beacon', true],
] as const;

/**
 * Defaults spread first into every task, so that fields written after the spread win: 'record'
 * raises `targetCount` from 1 to 3. Tasks with tiers set their XP per tier instead of an
 * `xpReward` of their own, and their highest tier repeats the task's `targetCount`. For 'streak'
 * the number 30 stands in three places, the task, its third tier and `targetDays`, which have to
 * change together.
 */
const task = { active: true, minLevel: 1, targetCount: 1, version: 1n };
const { DAILY, LIFETIME } = GrowthTaskPeriod;

/** Levels, tasks and rewards of the built-in growth programme. */
export const sampleProgram: MessageInitShape<typeof GrowthProgramSchema> = {
  levels: levels.map(([name, requiredXp, description], index) => ({
    level: index + 1,
    name,
    requiredXp: BigInt(requiredXp),
    description,
    active: true,
  })),
  tasks: [
    {
      ...task,
      taskId: 'check-in',
      kind: GrowthTaskKind.DAILY_CHECK_IN,
      period: DAILY,
      name: 'Daily check-in',
      xpReward: 10n,
    },
    {
      ...task,
      taskId: 'record',
      kind: GrowthTaskKind.VALID_MOMENT,
      period: DAILY,
      name: 'Record a conversation',
      description: 'Ten seconds of speech are enough',
      targetCount: 3,
      sortOrder: 1,
      tiers: [
        { tier: 1, targetCount: 1, xpReward: 15n },
        { tier: 2, targetCount: 3, xpReward: 20n },
      ],
      condition: { case: 'validMoment', value: { minDurationSeconds: 10, requireSummary: true } },
    },
    {
      ...task,
      taskId: 'share',
      kind: GrowthTaskKind.EXTERNAL_SHARE,
      period: DAILY,
      name: 'Share what was said',
      description: 'As a link or as a poster',
      xpReward: 10n,
      sortOrder: 2,
      condition: { case: 'externalShare', value: { channel: 'any', maxCount: 1 } },
    },
    {
      ...task,
      taskId: 'streak',
      kind: GrowthTaskKind.STREAK_ACTIVE,
      period: LIFETIME,
      name: 'Day after day',
      targetCount: 30,
      sortOrder: 3,
      tiers: [
        { tier: 1, targetCount: 3, xpReward: 20n },
        { tier: 2, targetCount: 7, xpReward: 50n },
        { tier: 3, targetCount: 30, xpReward: 200n },
      ],
      condition: { case: 'streak', value: { targetDays: 30 } },
    },
    {
      ...task,
      taskId: 'ten-conversations',
      kind: GrowthTaskKind.VALID_MOMENT,
      period: LIFETIME,
      name: 'Ten conversations',
      description: 'Recorded and summed up',
      targetCount: 10,
      xpReward: 80n,
      sortOrder: 4,
      condition: { case: 'validMoment', value: { minDurationSeconds: 10, requireSummary: true } },
    },
    {
      ...task,
      taskId: 'friend',
      kind: GrowthTaskKind.REFERRAL_QUALIFIED,
      period: LIFETIME,
      name: 'A friend joins in',
      description: 'Both of you earn it with your friend’s first recording',
      xpReward: 50n,
      sortOrder: 5,
      condition: {
        case: 'referral',
        value: {
          trigger: ReferralQualificationTrigger.FIRST_VALID_MOMENT,
          recipient: GrowthRewardRecipient.BOTH,
        },
      },
    },
  ],
  rewards: keepsakes.map(([id, name, claimed]) => ({
    rewardId: id,
    type: GrowthRewardType.THEME_GRANT,
    name,
    description: 'A keepsake',
    quantity: 1,
    active: true,
    version: 1n,
    specification: { case: 'themeGrant', value: { themeId: claimed ? `badge-${id}` : id } },
  })),
  levelRewards: keepsakes.map(([rewardId, , claimRequired], index) => ({
    bindingId: `level-${index + 2}`,
    level: index + 2,
    rewardId,
    displayOrder: 1,
    claimRequired,
    active: true,
    version: 1n,
  })),
};

/**
 * One activity with its milestones, described without dates: `weekly` is all it says about its
 * duration, so start and end have to be worked out by the code that uses it.
 */
export interface SampleActivity {
  id: string;
  name: string;
  description: string;
  /** Whether the activity starts again every Monday. Otherwise it has no end. */
  weekly: boolean;
  /**
   * Init shapes let a milestone leave out what it does not need: 'ask' and 'import' have no
   * benefits, and only 'invite' sets `availability`.
   */
  milestones: MessageInitShape<typeof ActivityMilestoneSchema>[];
}

/**
 * Builds the benefit of a milestone. The id serves twice, as `benefitId` and as `themeId`, so
 * 'pencil' has to be the id of a theme as well. `validity` is an empty message rather than left
 * out, which sets the field without any limits in it. `as const` keeps `case` as the literal
 * 'theme'; widened to string it would no longer match the oneof type.
 */
const keepsake = (benefitId: string, name: string, delivery: BenefitDelivery) => ({
  benefitId,
  name,
  recipient: BenefitRecipient.PARTICIPANT,
  delivery,
  benefit: { case: 'theme', value: { themeId: benefitId, validity: {} } } as const,
});

/**
 * The completion target of milestones that are done after a single time. It is spread into
 * `completion` beside the condition; 'record' and 'three-days' write their own counts of 2 and 3
 * instead.
 */
const often = { targetCount: 1 };

/**
 * The endless activity hands out its keepsakes as CLAIMABLE, the weekly one as AUTOMATIC.
 * 'three-days' sets both `targetCount` and `distinctLocalDays` to 3, since the count alone does
 * not say that the check-ins fall on different days. 'record' asks for at least ten seconds, the
 * same minimum as the recording tasks of the programme, so keep these values in step.
 */
export const sampleActivities: SampleActivity[] = [
  {
    id: 'first-steps',
    name: 'First steps',
    description: 'Five small things that show what Vorlane can do for you.',
    weekly: false,
    milestones: [
      {
        milestoneId: 'arrive',
        name: 'Check in once',
        completion: { ...often, condition: { case: 'checkIn', value: {} } },
        benefits: [keepsake('first-leaf', 'First leaf', BenefitDelivery.CLAIMABLE)],
      },
      {
        milestoneId: 'note',
        name: 'Write a note',
        description: 'On the page where recordings begin.',
        completion: {
          ...often,
          condition: { case: 'moment', value: { actions: [MomentAction.TEXT_NOTE_CREATED] } },
        },
        benefits: [keepsake('pencil', 'Pencil', BenefitDelivery.CLAIMABLE)],
      },
      {
        milestoneId: 'record',
        name: 'Record two conversations',
        completion: {
          targetCount: 2,
          condition: {
            case: 'moment',
            value: { actions: [MomentAction.ANY_VALID], minDurationSeconds: 10 },
          },
        },
        benefits: [keepsake('seashell', 'Seashell', BenefitDelivery.CLAIMABLE)],
      },
      {
        milestoneId: 'ask',
        name: 'Ask about what was said',
        completion: { ...often, condition: { case: 'ai', value: {} } },
      },
      {
        milestoneId: 'invite',
        name: 'Invite a friend',
        availability: { opensOnDay: 2 },
        completion: {
          ...often,
          condition: {
            case: 'referral',
            value: { trigger: ActivityReferralTrigger.REGISTRATION },
          },
        },
        benefits: [keepsake('two-cups', 'Two cups', BenefitDelivery.CLAIMABLE)],
      },
    ],
  },
  {
    id: 'this-week',
    name: 'This week',
    description: 'A little every day. It begins anew on Monday.',
    weekly: true,
    milestones: [
      {
        milestoneId: 'three-days',
        name: 'Check in on three days',
        completion: {
          targetCount: 3,
          distinctLocalDays: 3,
          condition: { case: 'checkIn', value: {} },
        },
        benefits: [keepsake('wild-flower', 'Wild flower', BenefitDelivery.AUTOMATIC)],
      },
      {
        milestoneId: 'import',
        name: 'Bring in a recording',
        completion: {
          ...often,
          condition: { case: 'moment', value: { actions: [MomentAction.AUDIO_IMPORTED] } },
        },
      },
    ],
  },
];

/**
 * Builds a benefit for one side of the referral offer; each call serves either the inviter or the
 * redeemer. Unlike `keepsake` it sets no recipient and no delivery, because the list that holds
 * the result, `inviterBenefits` or `redeemerBenefits`, already tells who gets it. Here too the id
 * doubles as `themeId`: 'open-door' goes to the inviter and 'warm-welcome' to the redeemer.
 */
const forBoth = (benefitId: string, name: string) => ({
  benefitId,
  name,
  description: 'A keepsake',
  benefit: { case: 'theme', value: { themeId: benefitId, validity: {} } } as const,
});

/** What both users get when one redeems the other's referral code. */
export const sampleOffer: MessageInitShape<typeof ReferralOfferSchema> = {
  campaignId: 'better-together',
  campaignName: 'Better together',
  packageRef: { packageId: 'two-keepsakes', version: 1n },
  packageSpec: {
    schemaVersion: 1,
    name: 'Two keepsakes',
    description: 'You and your friend each get a keepsake when they redeem your code.',
    policy: {
      inviter: {},
      redeemer: {},
      limits: [
        {
          subject: ReferralLimitSubject.REDEEMER,
          window: ReferralLimitWindow.CAMPAIGN,
          maxRedemptions: 1n,
        },
        {
          subject: ReferralLimitSubject.INVITER,
          window: ReferralLimitWindow.DAY,
          maxRedemptions: 10n,
        },
      ],
      legacyEligibility: ReferralLegacyEligibility.ALLOWED,
      legacyPendingPolicy: ReferralLegacyPendingPolicy.PRESERVE,
    },
    inviterBenefits: [forBoth('open-door', 'Open door')],
    redeemerBenefits: [forBoth('warm-welcome', 'Warm welcome')],
  },
  offerEtag: '1',
};
