/*
 * Defines the requests for the signed-in user's account: profile, avatar, onboarding, password,
 * linked sign-in methods and tickets for command-line tools. Most of them pass a reply schema and
 * a read function to apiCall, which turn the response into the app's own types. Requests that
 * change the account mostly return the updated user, so callers needn't fetch it again. Password
 * changes go through requestSignInTokens instead. Names are checked before a request is sent.
 */
import { toBase64 } from '#hosts/base64.ts';
import { CreateCliLoginTicketResponseSchema } from '#schema/vorlane/identity/v1/cli_login_pb.ts';
import {
  UserOnboardingAnswerSubmissionSchema,
  UserOnboardingSchema,
} from '#schema/vorlane/identity/v1/onboarding_pb.ts';
import { GetPasswordStatusResponseSchema } from '#schema/vorlane/identity/v1/password_pb.ts';
import {
  DeclaredProfileMessageSchema,
  UserAccountSchema,
} from '#schema/vorlane/identity/v1/user_pb.ts';
import { apiCall, messageBody } from '#transport/calls/apiCall.ts';
import { type OAuthCredential, oauthCredential, wechatClientOptions } from './oauth.ts';
import { requestSignInTokens } from './requestSignInTokens.ts';
import { requireShortName } from './shortName.ts';
import type { DeclaredProfile } from './user/user.ts';
import { fromDeclaredProfile, toUser } from './user/userMessages.ts';
import {
  mapUserOnboardingState,
  type OnboardingAnswer,
  toOnboardingSubmission,
} from './user/userOnboarding.ts';

/**
 * These pairs belong together: read expects the message that the schema in reply describes.
 */
const asUser = { reply: UserAccountSchema, read: toUser };
const asOnboarding = { reply: UserOnboardingSchema, read: mapUserOnboardingState };

/**
 * Shared by the WeChat and OAuth bindings. The shape of the credential depends on the provider, so
 * the callers build it.
 */
const bind = (provider: string, credential: object) =>
  apiCall('POST', '/auth/oauth/bind', {
    ...wechatClientOptions(),
    ...asUser,
    body: { provider, credential },
  });

export const getMe = () => apiCall('GET', '/users/me', asUser);

/**
 * Changes the given fields of the account. Pass only changed fields, because a long username that the service has
 * generated would be rejected.
 */
export async function updateMe({
  username,
  declared_profile: profile,
}: {
  username?: string;
  declared_profile?: DeclaredProfile;
}) {
  // Both checks come before the request. As the function is async, an error thrown here reaches
  // the caller as a rejected promise.
  requireShortName(username);
  requireShortName(profile?.display_name);
  // Without a profile, this stays undefined and no profile message is built.
  const declared_profile =
    profile && messageBody(DeclaredProfileMessageSchema, fromDeclaredProfile(profile));
  return apiCall('PATCH', '/users/me', { ...asUser, body: { username, declared_profile } });
}

export async function updateMyAvatar(picture: Blob) {
  // Base64 makes the picture about a third larger, and the request gets 60 seconds.
  const data = toBase64(new Uint8Array(await picture.arrayBuffer()));
  // A Blob of unknown type has an empty string as its type, not undefined, so ?? would not apply
  // the fallback here.
  const mime_type = picture.type || 'image/png';
  return apiCall('PUT', '/users/me/avatar', {
    ...asUser,
    body: { data, mime_type },
    timeoutMs: 60_000,
  });
}

export const deleteMe = () => apiCall('DELETE', '/users/me');

export const getUserOnboarding = () => apiCall('GET', '/users/me/onboarding', asOnboarding);

export async function submitUserOnboardingAnswer(answer: OnboardingAnswer) {
  // Only the basic_profile step is checked for a name; answers to other steps are converted and
  // sent directly.
  if (answer.step === 'basic_profile') requireShortName(answer.display_name);
  return apiCall('POST', '/users/me/onboarding/answers', {
    ...asOnboarding,
    body: messageBody(UserOnboardingAnswerSubmissionSchema, toOnboardingSubmission(answer)),
  });
}

export const getPasswordStatus = () =>
  apiCall('GET', '/auth/password/status', {
    reply: GetPasswordStatusResponseSchema,
    read: ({ configured }) => ({ configured }),
  });

/**
 * Sends only the new password, whereas changePassword must also send the current one.
 */
export const setPassword = ({ newPassword }: { newPassword: string }) =>
  requestSignInTokens('/auth/password/set', { new_password: newPassword });

export const changePassword = (change: { currentPassword: string; newPassword: string }) =>
  requestSignInTokens('/auth/password/change', {
    current_password: change.currentPassword,
    new_password: change.newPassword,
  });

/**
 * The fields are renamed to the names that the service expects. A missing password is sent as an
 * empty string.
 */
export const bindEmail = (binding: {
  email: string;
  code: string;
  /** Set if the account has no password yet. */
  password?: string;
  verificationId: string;
}) =>
  apiCall('POST', '/auth/email/bind', {
    ...asUser,
    body: {
      email: binding.email,
      code: binding.code,
      password: binding.password ?? '',
      verification_id: binding.verificationId,
    },
  });

/**
 * The field names already match those of the service, so the binding is sent unchanged.
 */
export const bindPhone = (binding: { phone: string; code: string }) =>
  apiCall('POST', '/auth/phone/bind', { ...asUser, body: binding });

/**
 * WeChat's code is wrapped here directly, while bindOAuthIdentity leaves the conversion to
 * oauthCredential.
 */
export const bindWechat = (code: string) => bind('wechat', { authorization_code: { code } });

export const bindOAuthIdentity = (provider: string, credential: OAuthCredential) =>
  bind(provider, oauthCredential(credential));

/**
 * Needs only the provider's name, and returns the account as it is after the removal.
 */
export const unbindOAuthIdentity = (provider: string) =>
  apiCall('POST', '/auth/oauth/unbind', { ...asUser, body: { provider } });

/** Requests a ticket with which a command-line tool can sign in as the user, once. */
export const createCliLoginTicket = (codeChallenge: string) =>
  apiCall('POST', '/auth/cli/tickets', {
    body: { code_challenge: codeChallenge },
    reply: CreateCliLoginTicketResponseSchema,
    // Keeps only these two fields and renames the lifetime, which is in seconds.
    read: ({ ticket, expiresInSeconds }) => ({ ticket, expires_in_seconds: expiresInSeconds }),
  });
