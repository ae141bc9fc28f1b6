import type { OnboardingStep } from '#features/account/user/user.ts';
import type { UserOnboardingRecord } from '#features/account/user/userOnboarding.ts';

/** In the order in which a new user passes them. */
export const onboardingScreens = [
  'welcome',
  'voice',
  'summary',
  'work',
  'interests',
  'about',
  'complete',
] as const;

/** The last one asks nothing and is not counted. */
export const countedScreens = onboardingScreens.length - 1;

export type OnboardingScreen = (typeof onboardingScreens)[number];

/** The service stands on no other: the voice and the summary have no answer. */
const screenOfStep = {
  basic_profile: 'welcome',
  work_context: 'work',
  interests: 'interests',
  personal_context: 'about',
} as const satisfies Record<OnboardingStep, OnboardingScreen>;

const steps = Object.keys(screenOfStep) as OnboardingStep[];

export const screenOf = ({
  status,
  step = 'work_context',
}: UserOnboardingRecord): OnboardingScreen =>
  status === 'completed' ? 'complete' : screenOfStep[step];

/** How far the service has gone beyond a step; below zero when it still waits for an earlier one. */
export function stepsBeyond(step: OnboardingStep, { status, step: next }: UserOnboardingRecord) {
  if (status === 'completed') return Infinity;
  return next ? steps.indexOf(next) - steps.indexOf(step) : -Infinity;
}

/** Where an answer leads, by what the service said before and after it. */
export function screenAfter(
  step: OnboardingStep,
  before: UserOnboardingRecord,
  after: UserOnboardingRecord,
): OnboardingScreen {
  const wasAnswered = stepsBeyond(step, before) > 0;
  const goesOn = wasAnswered || stepsBeyond(step, after) === 1;
  const showsAround = step === 'basic_profile' && goesOn && after.status !== 'completed';
  return showsAround ? 'voice' : screenOf(after);
}
