/*
 * Turns proof of an email address, a phone number or a password into a session. Handlers that take
 * a one-time code pass a callback to codes.redeem; the callback finds or adds the account and
 * returns its id, from which sessions.start builds the reply. Slow work such as hashing is awaited
 * before redeem, because the callbacks are synchronous. The handlers share the state, codes and
 * sessions of one context, and the table at the end assigns them to paths.
 */
import { singleFlight } from '#base/singleFlight.ts';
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
import type { Controller } from '../controller.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import type { Purpose } from '../core/oneTimeCodes.ts';
import { hashPassword } from '../core/password.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { Referrals } from '../growth/referrals.ts';
import { addSampleYearOnce } from '../sample/year/sampleYear.ts';
import { addAccount, checkInvite, findAccount, isPasswordOf, requireAccount } from './accounts.ts';

/**
 * Both constants are spread into the provider entries of the config reply. Only email and phone
 * get the variant with code delivery.
 */
const ways = { loginEnabled: true, registrationEnabled: true, bindingEnabled: true };
const waysWithCodes = { ...ways, codeDeliveryEnabled: true };

/**
 * The handlers that redeem email codes name these same purposes, so a change here needs the same
 * change there. A request without a scene counts as a login. The Record type makes the compiler
 * demand an entry for each new scene.
 */
const purposes: Record<EmailCodeScene, Purpose> = {
  [EmailCodeScene.UNSPECIFIED]: 'login',
  [EmailCodeScene.REGISTER]: 'register',
  [EmailCodeScene.LOGIN]: 'login',
  [EmailCodeScene.BIND]: 'bind',
  [EmailCodeScene.RESET_PASSWORD]: 'reset_password',
};

/** Handles requests to sign in, register and sign out with an email address or a phone number. */
export const credentials: Controller = (context) => {
  const { state, codes, sessions } = context;
  const referrals = new Referrals(context);
  function config({ visitor }: ApiRequest) {
    // Set the visitor's cookie now. If a later response gets lost, the service recognises the repeated request by this
    // cookie.
    visitor();
    // The binding provider of the WeChat entry announces a rule that the completion of an external
    // sign-in enforces: a new WeChat user must bring a phone number. Change both together.
    return reply(GetAuthConfigResponseSchema, {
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
  }

  // Created once for the controller and not inside login, so that simultaneous logins go through
  // the same wrapper.
  const addSampleYear = singleFlight((uid: number) => addSampleYearOnce(context, uid), String);

  function sendEmailCode(call: ApiRequest) {
    const { email, scene } = read(SendEmailCodeRequestSchema, call);
    return reply(SendEmailCodeResponseSchema, codes.send(call, email, purposes[scene]));
  }

  function sendSmsCode(call: ApiRequest) {
    const { phone } = read(PhoneCodeRequestSchema, call);
    // Phone codes have the single purpose 'sms', whether they later serve to register, sign in,
    // bind a number or reset a password. That is why this request has no scene.
    const { cooldownSeconds, expiresInSeconds } = codes.send(call, phone, 'sms');
    return reply(SendSmsCodeResponseSchema, { cooldownSeconds, expiresInSeconds });
  }

  // Runs inside the redeem callback of both registrations, after they found that the subject has
  // no account. The password parameter is the finished hash, not the text in the request.
  function register(
    provider: 'email' | 'phone',
    subject: string,
    { username, inviteCode, referralSource }: EmailRegisterRequest | PhoneRegisterRequest,
    password: string,
  ) {
    // Comes before addAccount, so that a refused invite leaves no account behind.
    checkInvite(state, inviteCode);
    const { id } = addAccount(state, provider, subject, { username, password });
    referrals.register(id, referralSource);
    return id;
  }

  async function registerByEmail(call: ApiRequest) {
    const request = read(EmailRegisterRequestSchema, call);
    const { email, code, verificationId } = request;
    // Hashed here because the callback below can't await: its return value is used directly as the
    // user id.
    const password = await hashPassword(request.password);
    const proof = { to: email, purpose: 'register', code, verificationId } as const;
    const uid = codes.redeem(call, proof, () => {
      // The lookup and the creation happen without an await between them, so two simultaneous
      // requests can't both find the address free.
      if (!findAccount(state, 'email', email)) return register('email', email, request, password);
      throw new HttpError(409, 'AUTH_EMAIL_REGISTERED', 'The email address already has an account');
    });
    // Stays outside the callback, which yields only a user id. If the callback throws, no session
    // is started.
    return sessions.start(uid);
  }

  async function registerByPhone(call: ApiRequest) {
    const request = read(PhoneRegisterRequestSchema, call);
    const { phone, code } = request;
    const password = await hashPassword(request.password);
    // The phone message has no verification id, so the proof consists of the number, the purpose
    // and the code.
    const uid = codes.redeem(call, { to: phone, purpose: 'sms', code }, () => {
      if (!findAccount(state, 'phone', phone)) return register('phone', phone, request, password);
      throw new HttpError(409, 'AUTH_BINDING_CONFLICT', 'The phone number already has an account');
    });
    return sessions.start(uid);
  }

  async function login(call: ApiRequest) {
    const { email, phone, password } = read(LoginRequestSchema, call);
    // If both fields are filled, the email address wins and the phone number is ignored.
    const provider = email ? 'email' : 'phone';
    const subject = email || phone;
    const { id } = requireAccount(state, provider, subject);
    if (!(await isPasswordOf(state, id, password)))
      throw new HttpError(401, 'AUTH_CREDENTIALS_INVALID', 'The password is wrong');
    // Awaited, so that the sample data is in place before the client gets its session. If adding
    // it fails, the sign-in fails too.
    if (email === 'maud@example.com') await addSampleYear(id);
    return sessions.start(id);
  }

  function loginByEmailCode(call: ApiRequest) {
    const { email, code, verificationId } = read(EmailCodeLoginRequestSchema, call);
    const proof = { to: email, purpose: 'login', code, verificationId } as const;
    // Unlike loginBySms, this callback has no branch that adds an account.
    return sessions.start(
      codes.redeem(call, proof, () => requireAccount(state, 'email', email).id),
    );
  }

  /** Signs in with a phone number. If the number has no account, creates one. */
  function loginBySms(call: ApiRequest) {
    const { phone, code, inviteCode, referralSource } = read(SmsLoginRequestSchema, call);
    const uid = codes.redeem(call, { to: phone, purpose: 'sms', code }, () => {
      // Runs before the lookup, so the invite code is checked even if the number already has an
      // account.
      checkInvite(state, inviteCode);
      const account = findAccount(state, 'phone', phone);
      if (account) return account.id;
      // The account starts without a username and a password. Only this branch registers a
      // referral; a known number returned above.
      const { id } = addAccount(state, 'phone', phone);
      referrals.register(id, referralSource);
      return id;
    });
    return sessions.start(uid);
  }

  function logout({ body }: ApiRequest) {
    // A missing token becomes the text 'undefined', which matches no session id. The result is
    // then undefined, and the logout still succeeds.
    const uid = sessions.end(String(body.refresh_token));
    // Forget the responses to earlier sign-ins, because the next user of this browser could repeat such a request to
    // get a new session.
    if (uid !== undefined) codes.forgetOutcomes(uid);
    return { body: {} };
  }

  // Two paths lead to loginBySms, so both create an account for an unknown number.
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
