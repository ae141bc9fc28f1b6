import type { OnboardingStep } from '#features/account/user/user.ts';
import type { UserOnboardingRecord } from '#features/account/user/userOnboarding.ts';

export const onboardingScreens = [
  'welcome',
  'voice',
  'summary',
  'work',
  'interests',
  'about',
  'complete',
] as const;

/** The last screen asks nothing, so the progress bar doesn't count it. */
export const countedScreens = onboardingScreens.length - 1;

export type OnboardingScreen = (typeof onboardingScreens)[number];

/**
 * The screen for each step of the service. The screens `voice` and `summary` have no step, because they send no answer.
 */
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

/**
 * Returns how many steps the user's progress is past `step`: 0 if `step` comes next, negative if an earlier step comes
 * next.
 */
export function stepsBeyond(step: OnboardingStep, { status, step: next }: UserOnboardingRecord) {
  if (status === 'completed') return Infinity;
  return next ? steps.indexOf(next) - steps.indexOf(step) : -Infinity;
}

/**
 * Returns the screen that follows an answer. `before` and `after` are the user's progress before and after the answer
 * was sent.
 */
export function screenAfter(
  step: OnboardingStep,
  before: UserOnboardingRecord,
  after: UserOnboardingRecord,
): OnboardingScreen {
  const wasAnswered = stepsBeyond(step, before) > 0;
  const goesOn = wasAnswered || stepsBeyond(step, after) === 1;
  const showsIntroduction = step === 'basic_profile' && goesOn && after.status !== 'completed';
  return showsIntroduction ? 'voice' : screenOf(after);
}
