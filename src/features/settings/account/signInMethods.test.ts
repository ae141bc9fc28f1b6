/*
 * Checks which sign-in methods count as bound for an account and whether its Apple ID may be
 * unbound. Each table row gives provider names and loose fields, from which one user is built for
 * both functions.
 */
import { expect, test } from 'vitest';
import type { User } from '#features/account/user/user.ts';
import { canUnbindApple, isBound, type SignInMethod } from './signInMethods.ts';

const placeholder = `13800000002@${import.meta.env.VITE_PLACEHOLDER_EMAIL_DOMAIN}`;
const contacts = { phone: '13800000002', email: placeholder, wechat_bound: true };

test.each<[providers: string[], fields: object, bound: SignInMethod[], canUnbind: boolean]>([
  // An old account without bindings. Its email address is a placeholder of the service.
  [[], contacts, ['phone', 'wechat'], false],
  [[], { ...contacts, phone: undefined, email: 'sam@example.com' }, ['email', 'wechat'], false],
  // If the account has bindings, the other fields don't count.
  [['apple'], contacts, ['apple'], false],
  [['apple', 'phone'], contacts, ['phone', 'apple'], true],
])(
  'finds the ways to sign in of an account with the bindings %j and the fields %j',
  (providers, fields, bound, canUnbind) => {
    const bindings = providers.map((provider) => ({ provider }));
    // A row's fields override the defaults before them, even with undefined, as the missing phone
    // does.
    const user = { email: '', wechat_bound: false, ...fields, auth_bindings: bindings } as User;
    // This order fixes the order of the expected lists: the bindings apple and phone come out as
    // phone, apple.
    const methods = ['email', 'phone', 'wechat', 'apple'] as const;
    expect(methods.filter((method) => isBound(user, method))).toEqual(bound);
    expect(canUnbindApple(user)).toBe(canUnbind);
  },
);
