/*
 * Builds the request bodies for signing in, registering, sending codes and resetting passwords.
 * Calls that end in a session go through `requestSignInTokens`. Sending a code and the first step
 * of an OAuth login go through `apiCall` instead, with a schema for the reply and a function that
 * converts it. Most of the mapping is between camelCase arguments and the snake_case fields of the
 * service.
 */
import { type LoginResult, toLoginResult } from '#features/account/externalSignIn/loginResult.ts';
import {
  type OAuthCredential,
  oauthCredential,
  wechatClientOptions,
} from '#features/account/oauth.ts';
import { requestSignInTokens } from '#features/account/requestSignInTokens.ts';
import type { ReferralAttribution } from '#features/account/session/referral.ts';
import { requireShortName } from '#features/account/shortName.ts';
import { ClientInfoSchema } from '#schema/common/v1/client_pb.ts';
import { enumName, type WordOf } from '#schema/readers/enumWords.ts';
import { toJson } from '#schema/runtime.ts';
import {
  type EmailCodeScene,
  SendEmailCodeResponseSchema,
  SendSmsCodeResponseSchema,
} from '#schema/vorlane/identity/v1/codes_pb.ts';
import { OAuthLoginResponseSchema } from '#schema/vorlane/identity/v1/oauth_pb.ts';
import { apiCall } from '#transport/calls/apiCall.ts';
import { getClientInfo } from '#transport/telemetry/clientInfo.ts';

/**
 * The union makes a password without an email address or phone number a type error.
 */
type Credentials = { password: string } & ({ email: string } | { phone: string });

/**
 * These fields already have the names that the service expects, because the register functions
 * spread the whole object into the body.
 */
interface Registration extends ReferralAttribution {
  username: string;
  password: string;
  code: string;
  invite_code: string;
}

interface EmailRegistration extends Registration {
  email: string;
  verification_id: string;
}

interface PhoneRegistration extends Registration {
  phone: string;
}

/**
 * Uses camelCase, unlike the registrations, so each function that takes it must rename
 * `verificationId` itself.
 */
interface EmailCode {
  email: string;
  code: string;
  verificationId: string;
}

interface PhoneCode {
  phone: string;
  code: string;
}

/** Optional data for a sign-in that creates an account. */
interface Invitation {
  inviteCode?: string;
  referral?: ReferralAttribution;
}

/**
 * A function rather than a constant, so that the client information is read again for each
 * request.
 */
const client = () => toJson(ClientInfoSchema, getClientInfo());

/** Returns either the code or the token, because the service doesn't accept both. */
const referralPayload = ({
  referral_code,
  referral_source_token,
}: ReferralAttribution = {}): ReferralAttribution =>
  referral_code ? { referral_code } : { referral_source_token };

/**
 * The WeChat options are spread first, so the body, reply and reader given here win over fields of
 * the same name. They are added for every provider.
 */
const loginElsewhere = (provider: string, credential: object): Promise<LoginResult> =>
  apiCall('POST', '/auth/oauth/login', {
    ...wechatClientOptions(),
    body: { provider, credential },
    reply: OAuthLoginResponseSchema,
    read: toLoginResult,
  });

/**
 * Exchanges the ticket of an OAuth login for tokens, with an optional proof that binds a contact.
 * Without an invitation, `invite_code` is sent as an empty string.
 */
const completeOAuthLogin = ({
  ticket,
  binding_proof,
  invite_code = '',
  referral,
}: {
  ticket: string;
  binding_proof?: object;
  invite_code?: string;
  referral?: ReferralAttribution;
}) =>
  requestSignInTokens('/auth/oauth/complete', {
    ticket,
    binding_proof,
    invite_code,
    ...referralPayload(referral),
    client: client(),
  });

/**
 * Checks the name before anything is sent. Because the function is async, an error thrown by the
 * check reaches the caller as a rejected promise.
 */
export async function register(registration: EmailRegistration) {
  requireShortName(registration.username);
  return requestSignInTokens('/auth/email/register', { ...registration, client: client() });
}

export async function registerWithPhone(registration: PhoneRegistration) {
  requireShortName(registration.username);
  return requestSignInTokens('/auth/phone/register', { ...registration, client: client() });
}

/**
 * The credentials are sent as they are, so their property names are also the field names of the
 * request.
 */
export const login = (credentials: Credentials) => requestSignInTokens('/auth/login', credentials);

export const emailCodeLogin = ({ email, code, verificationId }: EmailCode) =>
  requestSignInTokens('/auth/email/code-login', { email, code, verification_id: verificationId });

export const phoneCodeLogin = (input: PhoneCode) =>
  requestSignInTokens('/auth/phone/code-login', input);

/**
 * Sends the invitation, the referral and the client information in addition to the code, which
 * `phoneCodeLogin` doesn't.
 */
export const smsLogin = ({ phone, code, inviteCode = '', referral }: PhoneCode & Invitation) =>
  requestSignInTokens('/auth/sms-login', {
    phone,
    code,
    invite_code: inviteCode,
    ...referralPayload(referral),
    client: client(),
  });

/**
 * Wraps the bare code in the credential shape itself, whereas `oauthLogin` leaves that to
 * `oauthCredential`.
 */
export const wechatLogin = (code: string) =>
  loginElsewhere('wechat', { authorization_code: { code } });

export const oauthLogin = (provider: string, credential: OAuthCredential) =>
  loginElsewhere(provider, oauthCredential(credential));

export { completeOAuthLogin };

/**
 * The phone number travels as the `identifier` inside the proof, not as a field of its own. An
 * undefined `inviteCode` becomes an empty string through the default in `completeOAuthLogin`.
 */
export const bindWechatPhone = ({
  ticket,
  phone,
  code,
  inviteCode,
  referral,
}: PhoneCode & Invitation & { ticket: string }) =>
  completeOAuthLogin({
    ticket,
    binding_proof: { provider: 'phone', verification_code: { identifier: phone, code } },
    invite_code: inviteCode,
    referral,
  });

/**
 * Callers pass a short word for the scene, such as 'bind' when an address is bound to the account,
 * and `enumName` converts it for the service.
 */
export const sendEmailCode = (email: string, scene: WordOf<typeof EmailCodeScene>) =>
  apiCall('POST', '/auth/email/send-code', {
    body: { email, scene: enumName('EMAIL_CODE_SCENE', scene) },
    reply: SendEmailCodeResponseSchema,
    // Callers read the snake_case names, for example `sendBindingCode`, which takes
    // `verification_id` from this result.
    read: ({ verificationId, cooldownSeconds }) => ({
      verification_id: verificationId,
      cooldown_seconds: cooldownSeconds,
    }),
  });

export const sendSMSCode = (phone: string) =>
  apiCall('POST', '/auth/sms-code', {
    body: { phone },
    reply: SendSmsCodeResponseSchema,
    // There is no verification id for a text message, so `sendBindingCode` returns an empty string
    // for phone numbers.
    read: ({ cooldownSeconds }) => ({ cooldown_seconds: cooldownSeconds }),
  });

/**
 * A reset goes through the same token request as a login, so it yields a sign-in result and not
 * just a confirmation.
 */
export const resetPassword = ({
  email,
  code,
  newPassword,
  verificationId,
}: EmailCode & { newPassword: string }) =>
  requestSignInTokens('/auth/password/reset', {
    email,
    code,
    new_password: newPassword,
    verification_id: verificationId,
  });

/**
 * The phone number and the code suffice here, whereas a reset by email also needs the verification
 * id.
 */
export const resetPasswordWithPhone = ({
  phone,
  code,
  newPassword,
}: PhoneCode & { newPassword: string }) =>
  requestSignInTokens('/auth/password/reset-phone', { phone, code, new_password: newPassword });
