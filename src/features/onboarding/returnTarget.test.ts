/*
 * Checks that a requested path is kept unless it is the onboarding itself, points to another host
 * or isn't text.
 */
import { expect, test } from 'vitest';
import { returnTarget } from './returnTarget.ts';

test.each([
  ['/moments/12?tab=summary', '/moments/12?tab=summary'],
  ['/onboarding', '/'],
  ['/onboarding?again=1', '/'],
  ['/onboarding#top', '/'],
  ['/onboarding-guide', '/onboarding-guide'],
  ['//elsewhere.example', '/'],
  [7, '/'],
])('if the user requested %j, returns %s', (returnTo, target) => {
  expect(returnTarget({ returnTo })).toBe(target);
});
