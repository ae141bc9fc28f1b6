import { randomUUID } from 'node:crypto';
import { fromJson } from '#schema/runtime.ts';
import {
  DeclaredProfileMessageSchema,
  UpdateAvatarRequestSchema,
  UpdateMeRequestSchema,
  UserAccountSchema,
} from '#schema/vorlane/identity/v1/user_pb.ts';
import type { Asked, Family } from '../ground/calls.ts';
import { timestampOf } from '../ground/days.ts';
import { read, reply } from '../ground/messages.ts';
import { Refusal } from '../ground/refusal.ts';
import {
  accountsOf,
  changeAccount,
  changeProfile,
  type Account,
  avatarUrlOf,
  subjectOf,
} from './accounts.ts';
import { deleteOwnAccount } from './deleteAccount.ts';
import { onboardingPlace } from './onboarding.ts';

/** Answers with the account as its owner sees it. */
export const userReply = (asked: Asked, account: Account) =>
  reply(UserAccountSchema, accountMessage(asked, account));

/** The account as its owner sees it. */
export function accountMessage({ headers }: Asked, account: Account) {
  const { status, step } = onboardingPlace(account);
  return {
    id: BigInt(account.id),
    username: account.username,
    email: subjectOf(account, 'email'),
    phone: subjectOf(account, 'phone'),
    wechatBound: subjectOf(account, 'wechat') !== undefined,
    avatarUrl: avatarUrlOf(account, headers.host),
    authBindings: account.identities.map(({ provider, boundAt }) => ({
      provider,
      boundAt: timestampOf(boundAt),
    })),
    declaredProfile: fromJson(DeclaredProfileMessageSchema, account.profile),
    onboardingStatus: status,
    onboardingStep: step,
    createdAt: timestampOf(account.createdAt),
    updatedAt: timestampOf(account.updatedAt),
  };
}

/** The signed-in user's account. */
export const users: Family = (ground) => {
  const { state, objects } = ground;

  const get = (asked: Asked) => userReply(asked, accountsOf(state).get(asked.uid)!);

  function update(asked: Asked) {
    const { username, declaredProfile } = read(UpdateMeRequestSchema, asked);
    if (declaredProfile) changeProfile(state, asked.uid, declaredProfile);
    return username ? userReply(asked, changeAccount(state, asked.uid, { username })) : get(asked);
  }

  async function updateAvatar(asked: Asked) {
    const { data, mimeType } = read(UpdateAvatarRequestSchema, asked);
    if (!mimeType.startsWith('image/')) {
      throw new Refusal(400, 'AVATAR_UNSUPPORTED', 'The file is no picture');
    }
    const avatar = `public/${asked.uid}/avatar/${randomUUID()}`;
    await objects.put(avatar, mimeType, data);
    const { avatar: earlier } = accountsOf(state).get(asked.uid)!;
    const account = changeAccount(state, asked.uid, { avatar });
    // Last: on a full disk the account keeps the picture that it has.
    if (earlier) objects.delete(earlier);
    return userReply(asked, account);
  }

  async function remove({ uid }: Asked) {
    await deleteOwnAccount(ground, uid);
    return { body: {} };
  }

  return {
    calls: [
      ['GET', '/users/me', 'user', get],
      ['PATCH', '/users/me', 'user', update],
      ['PUT', '/users/me/avatar', 'user', updateAvatar],
      ['DELETE', '/users/me', 'user', remove],
    ],
  };
};
