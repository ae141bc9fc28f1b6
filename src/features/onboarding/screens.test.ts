import { expect, test } from 'vitest';
import type { OnboardingStep } from '#features/account/user/user.ts';
import type { UserOnboardingRecord } from '#features/account/user/userOnboarding.ts';
import { screenAfter, screenOf, stepsBeyond } from './screens.ts';

const at = (step?: OnboardingStep | 'completed') =>
  (step === 'completed'
    ? { status: 'completed' }
    : { status: 'not_started', step }) as UserOnboardingRecord;

test.each([
  ['basic_profile', 'basic_profile', 'work_context', 'voice'],
  // Another device answered meanwhile.
  ['basic_profile', 'basic_profile', 'interests', 'interests'],
  // The user went back to change the name.
  ['basic_profile', 'personal_context', 'personal_context', 'voice'],
  ['basic_profile', 'completed', 'completed', 'complete'],
  ['work_context', 'work_context', 'interests', 'interests'],
  ['work_context', 'personal_context', 'personal_context', 'about'],
  ['interests', 'basic_profile', 'basic_profile', 'welcome'],
  ['personal_context', 'personal_context', 'completed', 'complete'],
] as const)(
  'an answer to %s with the service at %s and then %s leads to %s',
  (step, before, after, screen) => {
    expect(screenAfter(step, at(before), at(after))).toBe(screen);
  },
);

test('a service that names no step waits for none', () => {
  expect(screenOf(at())).toBe('work');
  expect(stepsBeyond('basic_profile', at())).toBeLessThan(0);
});
