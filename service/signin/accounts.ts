import { randomBytes } from 'node:crypto';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { create, toJson } from '#schema/runtime.ts';
import { DeclaredProfileMessageSchema } from '#schema/vorlane/identity/v1/user_pb.ts';
import { HttpError } from '../core/httpError.ts';
import { isSameAddress } from '../core/oneTimeCodes.ts';
import { isPassword } from '../core/password.ts';
import type { State } from '../core/state.ts';

export type Provider = 'email' | 'phone' | 'wechat' | 'apple';

export interface Account {
  id: number;
  username: string;
  /**
   * Identities with which the user can sign in: an email address, a phone number, or an account at another provider.
   */
  identities: { provider: Provider; subject: string; boundAt: string }[];
  /** Salted hash. Undefined if the user has no password. */
  password?: string;
  /** Key of the picture in the object store. */
  avatar?: string;
  /** What users say about themselves, as JSON. */
  profile: object;
  onboardingStepsDone: number;
  createdAt: string;
  updatedAt: string;
}

/** Returns the public address of the user's picture. */
export const avatarUrlOf = ({ avatar }: Account, host = '') =>
  avatar && `http://${host}/objects/${avatar}`;

/** Returns the email address, phone number or account id that the user has at this provider. */
export const subjectOf = ({ identities }: Account, provider: Provider) =>
  identities.find((each) => each.provider === provider)?.subject;

export const accountsOf = (state: State) => state.table<Account>('accounts');

/** Returns the account with this identity. Addresses and phone numbers are found in any spelling. */
export function findAccount(
  state: State,
  provider: Provider,
  subject: string,
): Account | undefined {
  const isAddress = provider === 'email' || provider === 'phone';
  const isSame = isAddress ? isSameAddress : (one: string, other: string) => one === other;
  return accountsOf(state)
    .all()
    .find(({ identities }) =>
      identities.some((each) => each.provider === provider && isSame(each.subject, subject)),
    );
}

export function addAccount(
  state: State,
  provider: Provider,
  subject: string,
  chosen: { username?: string; password?: string } = {},
) {
  const id = state.nextId('account');
  const now = new Date().toISOString();
  return accountsOf(state).put(id, {
    username: `user_${randomBytes(12).toString('hex')}`,
    ...chosen,
    id,
    identities: [{ provider, subject, boundAt: now }],
    profile: {},
    onboardingStepsDone: 0,
    createdAt: now,
    updatedAt: now,
  });
}

export function changeAccount(state: State, uid: number, changes: Partial<Account>) {
  const account = accountsOf(state).get(uid)!;
  return accountsOf(state).put(uid, {
    ...account,
    ...changes,
    updatedAt: new Date().toISOString(),
  });
}

/** Replaces everything that the user has said about themselves. */
export function changeProfile(
  state: State,
  uid: number,
  profile: MessageInitShape<typeof DeclaredProfileMessageSchema>,
) {
  const message = create(DeclaredProfileMessageSchema, profile);
  changeAccount(state, uid, { profile: toJson(DeclaredProfileMessageSchema, message) });
}

/** Whether this is the password of the account. Also false if the password was changed during the check. */
export async function isPasswordOf(state: State, uid: number, password: string) {
  const currentPassword = () => accountsOf(state).get(uid)?.password;
  const expected = currentPassword();
  return (await isPassword(password, expected)) && currentPassword() === expected;
}

/** Adds an identity to the account, in place of an earlier one from the same provider. */
export function bindIdentity(state: State, uid: number, provider: Provider, subject: string) {
  const owner = findAccount(state, provider, subject);
  if (owner && owner.id !== uid)
    throw new HttpError(409, 'AUTH_BINDING_CONFLICT', 'This identity belongs to another account');
  const others = accountsOf(state)
    .get(uid)!
    .identities.filter((each) => each.provider !== provider);
  const identity = { provider, subject, boundAt: new Date().toISOString() };
  return changeAccount(state, uid, { identities: [...others, identity] });
}

/** Returns the account that belongs to an address or phone number. Throws if there is none. */
export function requireAccount(state: State, provider: Provider, subject: string) {
  const account = findAccount(state, provider, subject);
  if (account) return account;
  throw new HttpError(404, 'AUTH_ACCOUNT_NOT_FOUND', 'There is no such account');
}

/** Throws if the invite code is wrong. An empty code is fine, because registration doesn't require any. */
export function checkInvite(state: State, code: string) {
  if (!code || state.table('invites').get(code)) return;
  throw new HttpError(400, 'AUTH_INVITE_CODE_INVALID', 'The invite code is not valid');
}
