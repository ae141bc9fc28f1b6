import { GetAuthConfigResponseSchema } from '#schema/vorlane/identity/v1/auth_config_pb.ts';
import {
  EmailCodeScene,
  SendEmailCodeRequestSchema,
  SendEmailCodeResponseSchema,
  SendSmsCodeResponseSchema,
} from '#schema/vorlane/identity/v1/codes_pb.ts';
import {
  type EmailRegisterRequest,
  EmailRegisterRequestSchema,
  type PhoneRegisterRequest,
  PhoneRegisterRequestSchema,
} from '#schema/vorlane/identity/v1/registration_pb.ts';
import {
  EmailCodeLoginRequestSchema,
  LoginRequestSchema,
  PhoneCodeRequestSchema,
  SmsLoginRequestSchema,
} from '#schema/vorlane/identity/v1/sign_in_pb.ts';
import { singleFlight } from '#base/singleFlight.ts';
import type { Asked, Family } from '../ground/calls.ts';
import { read, reply } from '../ground/messages.ts';
import type { Purpose } from '../ground/oneTimeCodes.ts';
import { hashPassword, isPassword } from '../ground/password.ts';
import { Refusal } from '../ground/refusal.ts';
import { Referrals } from '../growth/referrals.ts';
import { addSampleYearOnce } from '../sample/year.ts';
import { addAccount, checkInvite, findAccount, knownAccount } from './accounts.ts';

const ways = { loginEnabled: true, registrationEnabled: true, bindingEnabled: true };
const waysWithCodes = { ...ways, codeDeliveryEnabled: true };

const purposes: Record<EmailCodeScene, Purpose> = {
  [EmailCodeScene.UNSPECIFIED]: 'login',
  [EmailCodeScene.REGISTER]: 'register',
  [EmailCodeScene.LOGIN]: 'login',
  [EmailCodeScene.BIND]: 'bind',
  [EmailCodeScene.RESET_PASSWORD]: 'reset_password',
};

/** Signing in, registering and signing out with an address or a number. */
export const credentials: Family = (ground) => {
  const { state, codes, sessions } = ground;
  const referrals = new Referrals(ground);
  const config = () =>
    reply(GetAuthConfigResponseSchema, {
      edition: 'enterprise',
      providers: { sms: true, wechat: true },
      providerCapabilities: [
        { provider: 'email', ...waysWithCodes },
        { provider: 'phone', ...waysWithCodes },
        { provider: 'wechat', ...ways, registrationBindingProvider: 'phone' },
        { provider: 'apple', ...ways },
        { provider: 'wechat_miniprogram_phone', ...ways },
      ],
    });

  const addSampleYear = singleFlight((uid: number) => addSampleYearOnce(ground, uid), String);

  function sendEmailCode(asked: Asked) {
    const { email, scene } = read(SendEmailCodeRequestSchema, asked);
    return reply(SendEmailCodeResponseSchema, codes.send(email, purposes[scene]));
  }

  function sendSmsCode(asked: Asked) {
    const { phone } = read(PhoneCodeRequestSchema, asked);
    const { cooldownSeconds, expiresInSeconds } = codes.send(phone, 'sms');
    return reply(SendSmsCodeResponseSchema, { cooldownSeconds, expiresInSeconds });
  }

  function register(
    provider: 'email' | 'phone',
    subject: string,
    { username, password, inviteCode, referralSource }: EmailRegisterRequest | PhoneRegisterRequest,
    prove: () => void,
  ) {
    checkInvite(state, inviteCode);
    const chosen = { username, password: hashPassword(password) };
    // Last, as a code is accepted once only.
    prove();
    const { id } = addAccount(state, provider, subject, chosen);
    referrals.register(id, referralSource);
    return sessions.start(id);
  }

  function registerByEmail(asked: Asked) {
    const request = read(EmailRegisterRequestSchema, asked);
    const { email, code, verificationId } = request;
    if (findAccount(state, 'email', email)) {
      throw new Refusal(409, 'AUTH_EMAIL_REGISTERED', 'The address has an account');
    }
    const prove = () => codes.redeem(email, 'register', code, verificationId);
    return register('email', email, request, prove);
  }

  function registerByPhone(asked: Asked) {
    const request = read(PhoneRegisterRequestSchema, asked);
    const { phone, code } = request;
    if (findAccount(state, 'phone', phone)) {
      throw new Refusal(409, 'AUTH_BINDING_CONFLICT', 'The number has an account');
    }
    return register('phone', phone, request, () => codes.redeem(phone, 'sms', code));
  }

  async function login(asked: Asked) {
    const { email, phone, password } = read(LoginRequestSchema, asked);
    const account = email
      ? knownAccount(state, 'email', email)
      : knownAccount(state, 'phone', phone);
    if (!isPassword(password, account.password)) {
      throw new Refusal(401, 'AUTH_CREDENTIALS_INVALID', 'The password is wrong');
    }
    if (email === 'maud@example.com') await addSampleYear(account.id);
    return sessions.start(account.id);
  }

  function loginByEmailCode(asked: Asked) {
    const { email, code, verificationId } = read(EmailCodeLoginRequestSchema, asked);
    codes.redeem(email, 'login', code, verificationId);
    return sessions.start(knownAccount(state, 'email', email).id);
  }

  /** A number that has no account yet gets one. */
  function loginBySms(asked: Asked) {
    const { phone, code, inviteCode, referralSource } = read(SmsLoginRequestSchema, asked);
    checkInvite(state, inviteCode);
    codes.redeem(phone, 'sms', code);
    const known = findAccount(state, 'phone', phone);
    const { id } = known ?? addAccount(state, 'phone', phone);
    if (!known) referrals.register(id, referralSource);
    return sessions.start(id);
  }

  function logout({ body }: Asked) {
    sessions.end(String(body.refresh_token));
    return { body: {} };
  }

  return {
    calls: [
      ['GET', '/auth/config', 'anyone', config],
      ['POST', '/auth/email/send-code', 'anyone', sendEmailCode],
      ['POST', '/auth/sms-code', 'anyone', sendSmsCode],
      ['POST', '/auth/email/register', 'anyone', registerByEmail],
      ['POST', '/auth/phone/register', 'anyone', registerByPhone],
      ['POST', '/auth/login', 'anyone', login],
      ['POST', '/auth/email/code-login', 'anyone', loginByEmailCode],
      ['POST', '/auth/sms-login', 'anyone', loginBySms],
      ['POST', '/auth/phone/code-login', 'anyone', loginBySms],
      ['POST', '/auth/refresh', 'anyone', ({ body }) => sessions.renew(String(body.refresh_token))],
      ['POST', '/auth/logout', 'anyone', logout],
    ],
  };
};
