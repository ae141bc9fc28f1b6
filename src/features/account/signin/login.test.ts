/*
 * Checks that `shownMode` replaces a form only if the service supports the other one. With no
 * method offered, the password form stays.
 */
import { expect, test } from 'vitest';
import type { Capabilities } from './capabilities.ts';
import { shownMode } from './login.ts';

test.each([
  { mode: 'sms', offered: ['passwordSignIn'], shown: 'account' },
  { mode: 'account', offered: ['codeSignIn'], shown: 'sms' },
  { mode: 'account', offered: ['codeSignIn', 'passwordSignIn'], shown: 'account' },
  { mode: 'account', offered: [], shown: 'account' },
] as const)(
  'for the mode $mode, shows $shown if the service offers $offered',
  ({ mode, offered, shown }) => {
    // Methods that aren't offered are missing here instead of false, which `shownMode` treats
    // alike.
    const can = Object.fromEntries(offered.map((way) => [way, true])) as unknown as Capabilities;
    expect(shownMode({ mode }, can)).toBe(shown);
  },
);
