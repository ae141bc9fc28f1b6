import { randomBytes } from 'node:crypto';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { create, toJson } from '#schema/runtime.ts';
import { DeclaredProfileMessageSchema } from '#schema/vorlane/identity/v1/user_pb.ts';
import { isSameAddress } from '../core/oneTimeCodes.ts';
import { isPassword } from '../core/password.ts';
import { HttpError } from '../core/httpError.ts';
import type { State } from '../core/state.ts';

export type Provider = 'email' | 'phone' | 'wechat' | 'apple';

export interface Account {
  id: number;
  username: string;
  /** How the person can be recognised: an address, a number, an account elsewhere. */
  identities: { provider: Provider; subject: string; boundAt: string }[];
  /** Salted digest; absent while none was chosen. */
  password?: string;
  /** Key of the picture in the object store. */
  avatar?: string;
  /** JSON of the declared profile. */
  profile: object;
  onboardingStepsDone: number;
  createdAt: string;
  updatedAt: string;
}

/** Where anybody can see the picture of the account. */
export const avatarUrlOf = ({ avatar }: Account, host = '') =>
  avatar && `http://${host}/objects/${avatar}`;

/** The address, number or account elsewhere by which the person is recognised. */
export const subjectOf = ({ identities }: Account, provider: Provider) =>
  identities.find((each) => each.provider === provider)?.subject;

export const accountsOf = (state: State) => state.table<Account>('accounts');

export function findAccount(state: State, provider: Provider, subject: string) {
  const accounts = accountsOf(state).all();
  const isAddress = provider === 'email' || provider === 'phone';
  const isSame = isAddress ? isSameAddress : (one: string, other: string) => one === other;
  return accounts.find(({ identities }) =>
    identities.some((each) => each.provider === provider && isSame(each.subject, subject)),
  );
}

export function addAccount(
  state: State,
  provider: Provider,
  subject: string,
  chosen: { id?: number; username?: string; password?: string } = {},
) {
  const { id = state.nextId('account') } = chosen;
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

/** Stores what the user says about themselves, as a whole. */
export function changeProfile(
  state: State,
  uid: number,
  profile: MessageInitShape<typeof DeclaredProfileMessageSchema>,
) {
  const message = create(DeclaredProfileMessageSchema, profile);
  changeAccount(state, uid, { profile: toJson(DeclaredProfileMessageSchema, message) });
}

/** Whether it is the password of the account. Somebody may change that while the answer is worked out. */
export async function isPasswordOf(state: State, uid: number, password: string) {
  const known = () => accountsOf(state).get(uid)?.password;
  const expected = known();
  return (await isPassword(password, expected)) && known() === expected;
}

/** Adds a way to recognise the user, in place of an earlier one of the same kind. */
export function bindIdentity(state: State, uid: number, provider: Provider, subject: string) {
  const owner = findAccount(state, provider, subject);
  if (owner && owner.id !== uid) {
    throw new HttpError(409, 'AUTH_BINDING_CONFLICT', 'It belongs to another account');
  }
  const others = accountsOf(state)
    .get(uid)!
    .identities.filter((each) => each.provider !== provider);
  const identity = { provider, subject, boundAt: new Date().toISOString() };
  return changeAccount(state, uid, { identities: [...others, identity] });
}

/** The account behind an address or number, whose owner must have registered. */
export function knownAccount(state: State, provider: Provider, subject: string) {
  const account = findAccount(state, provider, subject);
  if (account) return account;
  throw new HttpError(404, 'AUTH_ACCOUNT_NOT_FOUND', 'There is no such account');
}

/** Lets people register. Those that come with the service are for everybody. */
export interface Invite {
  note?: string;
  createdBy?: number;
  createdAt?: string;
  expiresAt?: string;
  revokedAt?: string;
}

export const invitesOf = (state: State) => state.table<Invite>('invites');

/** An invite code is not asked for here, but a wrong one is told. */
export function checkInvite(state: State, code: string) {
  if (!code) return;
  const invite = invitesOf(state).get(code);
  const isOver = invite?.expiresAt && Date.parse(invite.expiresAt) < Date.now();
  if (invite && !invite.revokedAt && !isOver) return;
  throw new HttpError(400, 'AUTH_INVITE_CODE_INVALID', 'The invite code is not known');
}
