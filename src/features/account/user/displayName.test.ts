/*
 * Checks which name is shown for a display name and a username, with and without the fallback to a
 * generated username.
 */
import { expect, test } from 'vitest';
import { getUserDisplayName, getUserDisplayNameOrUsername } from './displayName.ts';
import { emptyProfile } from './user.ts';

/**
 * Each 'a1' gives two hex digits, so 24 makes 12 pairs. A length of 28 fits neither generated form
 * and counts as a chosen name.
 */
const generated = (length: number) => `user_${'a1'.repeat(length / 2)}`;

test.each([
  [' Nia ', 'nia99', 'Nia', 'Nia'],
  ['  ', ' nia99 ', 'nia99', 'nia99'],
  [generated(32), 'nia99', 'nia99', 'nia99'],
  ['', generated(24), '', generated(24)],
  [`user_12_${'a1'.repeat(16)}`, 'nia99', 'nia99', 'nia99'],
  ['', generated(28), generated(28), generated(28)],
])(
  'for the display name %j and the username %j, shows %j',
  (display_name, username, name, nameOrUsername) => {
    const user = { username, declared_profile: { ...emptyProfile(), display_name } };
    expect(getUserDisplayName(user)).toBe(name);
    expect(getUserDisplayNameOrUsername(user)).toBe(nameOrUsername);
  },
);
