/*
 * Fixes the order of the guide and decides which workspace each step belongs to. The page walks
 * the list of steps by index, so the position in the array is the whole order. It then passes the
 * step's target to the type guard to choose between console and workspace.
 */
import type { TextKey } from '#i18n/keys.ts';
import type { GuideTarget } from '../guideMark.ts';

export interface GuideStep {
  /** The element that this step highlights. */
  target: GuideTarget;
  /**
   * Holds a key, not a finished text. The page translates it when it renders, so this list can be
   * a constant of the module.
   */
  title: TextKey;
  description: TextKey;
}

const step = (target: GuideTarget, title: TextKey, description: TextKey): GuideStep => ({
  target,
  title,
  description,
});

/** The steps of the guide, from the first look at a conference to its first broadcast. */
export const guideSteps: readonly GuideStep[] = [
  step(
    'conference',
    'conference.guide.demoConferenceStepTitle',
    'conference.guide.demoConferenceStepDescription',
  ),
  step('venue-add', 'conference.manage.addVenue', 'conference.guide.manageDescription'),
  step('venue-form', 'conference.manage.venueName', 'conference.guide.workspaceDescription'),
  step(
    'schedule-scope',
    'conference.guide.demoScheduleStepTitle',
    'conference.guide.demoScheduleStepDescription',
  ),
  step('session-add', 'conference.manage.addSession', 'conference.guide.editDescription'),
  step('session-publish', 'conference.manage.publish', 'conference.guide.publishDescription'),
  step(
    'conference-publish',
    'conference.manage.publishConference',
    'conference.guide.publishDescription',
  ),
  step(
    'session-start',
    'conference.guide.demoSessionStepTitle',
    'conference.guide.demoSessionStepDescription',
  ),
  step(
    'broadcast-video',
    'conference.media.publisherTitle',
    'conference.guide.demoLiveStepDescription',
  ),
  step('broadcast-record', 'conference.media.startBroadcast', 'conference.guide.liveDescription'),
  step('audience-link', 'conference.audienceQr', 'conference.guide.publishDescription'),
  step(
    'complete',
    'conference.guide.demoCompleteTitle',
    'conference.guide.demoCompleteDescription',
  ),
];

/** The steps that show the broadcast console. All other steps show the organizer's workspace. */
export const broadcastTargets = [
  'broadcast-video',
  'broadcast-record',
  'audience-link',
  'complete',
] as const satisfies GuideTarget[];

/**
 * Derived from the list, so a target added there also becomes part of this type.
 */
export type BroadcastStepTarget = (typeof broadcastTargets)[number];

/**
 * Narrows the type as well, which lets the page pass the target on to the console's component.
 * `some` is used because `includes` on this tuple wouldn't accept the wider GuideTarget.
 */
export const isBroadcastStep = (target: GuideTarget): target is BroadcastStepTarget =>
  broadcastTargets.some((each) => each === target);
