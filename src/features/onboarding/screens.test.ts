/*
 * Checks how the service's progress is turned into the screen to show, from the progress before
 * and after an answer. The last test covers a record without a step.
 */
import { expect, test } from 'vitest';
import type { OnboardingStep } from '#features/account/user/user.ts';
import type { UserOnboardingRecord } from '#features/account/user/userOnboarding.ts';
import { screenAfter, screenOf, stepsBeyond } from './screens.ts';

/**
 * Builds only the parts of a record that these tests need. The cast stands in for the rest.
 */
const at = (step?: OnboardingStep | 'completed') =>
  (step === 'completed'
    ? { status: 'completed' }
    : { status: 'not_started', step }) as UserOnboardingRecord;

// In the first row the service goes on to 'work_context', yet the user sees 'voice', a screen that
// has no step of its own.
test.each([
  ['basic_profile', 'basic_profile', 'work_context', 'voice'],
  // Another device has already answered the next step.
  ['basic_profile', 'basic_profile', 'interests', 'interests'],
  // The user went back to change the name.
  ['basic_profile', 'personal_context', 'personal_context', 'voice'],
  ['basic_profile', 'completed', 'completed', 'complete'],
  ['work_context', 'work_context', 'interests', 'interests'],
  ['work_context', 'personal_context', 'personal_context', 'about'],
  ['interests', 'basic_profile', 'basic_profile', 'welcome'],
  ['personal_context', 'personal_context', 'completed', 'complete'],
] as const)(
  'after an answer to %s, if the service goes from %s to %s, shows the screen %s',
  (step, before, after, screen) => {
    expect(screenAfter(step, at(before), at(after))).toBe(screen);
  },
);

test("if the service names no step, shows the screen 'work' and treats no step as answered", () => {
  expect(screenOf(at())).toBe('work');
  // Below 0, `saveScreen` sends neither an answer nor a change.
  expect(stepsBeyond('basic_profile', at())).toBeLessThan(0);
});
