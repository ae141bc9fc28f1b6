/*
 * Shows, edits and deletes the account of the signed-in user. accountMessage translates the stored
 * account into the public message, and userReply wraps it as a response, also for the handlers
 * that bind identities. The editing handlers store their change first and then build the reply
 * from the updated account.
 */
import { randomUUID } from 'node:crypto';
import { fromJson } from '#schema/runtime.ts';
import {
  DeclaredProfileMessageSchema,
  UpdateAvatarRequestSchema,
  UpdateMeRequestSchema,
  UserAccountSchema,
} from '#schema/vorlane/identity/v1/user_pb.ts';
import type { Controller } from '../controller.ts';
import { timestampOf } from '../core/days.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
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

/** Returns a response with the data of an account that its owner may see. */
export const userReply = (call: ApiRequest, account: Account) =>
  reply(UserAccountSchema, accountMessage(call, account));

/** Returns the data of an account that its owner may see. */
export function accountMessage({ headers }: ApiRequest, account: Account) {
  // The onboarding status is derived from the count of finished steps. The step is undefined once
  // the onboarding is completed.
  const { status, step } = onboardingPlace(account);
  // The email address and phone number are returned in full, but for WeChat only whether it is
  // bound. The list of bindings likewise names providers and times, without the subjects.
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

/** Handles requests for the account of the signed-in user. */
export const users: Controller = (context) => {
  const { state, objects } = context;

  const get = (call: ApiRequest) => userReply(call, accountsOf(state).get(call.uid)!);

  function update(call: ApiRequest) {
    const { username, declaredProfile } = read(UpdateMeRequestSchema, call);
    // The profile and the username are independent. Without a username, get reads the account
    // again and so includes the new profile. An empty username counts as missing and can't clear
    // the stored one.
    if (declaredProfile) changeProfile(state, call.uid, declaredProfile);
    return username ? userReply(call, changeAccount(state, call.uid, { username })) : get(call);
  }

  async function updateAvatar(call: ApiRequest) {
    const { data, mimeType } = read(UpdateAvatarRequestSchema, call);
    // Checked before the upload, so that a refused file is never stored.
    if (!mimeType.startsWith('image/')) {
      throw new HttpError(400, 'AVATAR_UNSUPPORTED', 'The file is no picture');
    }
    // The folder matters: deleting an account removes everything under this public prefix. The
    // random name keeps the earlier picture intact until the account points to the new one.
    const avatar = `public/${call.uid}/avatar/${randomUUID()}`;
    await objects.put(avatar, mimeType, data);
    // Read after the upload, with no await before the change. If another upload finished in the
    // meantime, its picture is the earlier one and gets deleted, not left behind.
    const { avatar: earlier } = accountsOf(state).get(call.uid)!;
    const account = changeAccount(state, call.uid, { avatar });
    // Delete the old picture last, because the steps above fail if the disk is full.
    if (earlier) objects.delete(earlier);
    return userReply(call, account);
  }

  async function remove({ uid }: ApiRequest) {
    // The account is already closed when this returns, even if other data is still being deleted,
    // so the reply has no account to show.
    await deleteOwnAccount(context, uid);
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
