import { BindEmailRequestSchema } from '#schema/vorlane/identity/v1/binding_pb.ts';
import {
  CompleteOAuthLoginRequestSchema,
  OAuthLoginRequestSchema,
  OAuthLoginResponseSchema,
} from '#schema/vorlane/identity/v1/oauth_pb.ts';
import { PhoneCodeRequestSchema } from '#schema/vorlane/identity/v1/sign_in_pb.ts';
import type { Asked, Family } from '../ground/calls.ts';
import { read, reply } from '../ground/messages.ts';
import { hashPassword } from '../ground/password.ts';
import { Refusal } from '../ground/refusal.ts';
import { Tickets } from '../ground/tickets.ts';
import { Referrals } from '../growth/referrals.ts';
import {
  accountsOf,
  addAccount,
  bindIdentity,
  changeAccount,
  checkInvite,
  findAccount,
  type Provider,
} from './accounts.ts';
import { userReply } from './users.ts';

/** Signing in with an account elsewhere, and binding further identities to one's own. */
export const external: Family = (ground) => {
  const { state, codes, sessions } = ground;
  const referrals = new Referrals(ground);
  const newcomers = new Tickets<{ provider: Provider; subject: string }>(600);

  /** Nobody can be asked here who a code belongs to: each code is a person of its own. */
  function identity(asked: Asked) {
    const { provider, credential } = read(OAuthLoginRequestSchema, asked);
    const proof = credential?.credential;
    const subject = proof?.case === 'authorizationCode' ? proof.value.code : proof?.value?.token;
    if ((provider !== 'wechat' && provider !== 'apple') || !subject) {
      throw new Refusal(400, 'AUTH_CREDENTIAL_INVALID', 'The credential is not usable');
    }
    return { provider, subject } as const;
  }

  function login(asked: Asked) {
    const { provider, subject } = identity(asked);
    const account = findAccount(state, provider, subject);
    if (account) return sessions.start(account.id);
    const onboarding = {
      ticket: newcomers.issue({ provider, subject }),
      requiredBindingProvider: provider === 'wechat' ? 'phone' : '',
      expiresInSeconds: newcomers.lifetimeSeconds,
    };
    return reply(OAuthLoginResponseSchema, { result: { case: 'onboarding', value: onboarding } });
  }

  function complete(asked: Asked) {
    const request = read(CompleteOAuthLoginRequestSchema, asked);
    const { ticket, bindingProof, inviteCode, referralSource } = request;
    checkInvite(state, inviteCode);
    const proof = bindingProof?.proof.value;
    if (proof) codes.redeem(proof.identifier, 'sms', proof.code);
    const { provider, subject } = newcomers.redeem(ticket);
    if (provider === 'wechat' && !proof) {
      throw new Refusal(400, 'AUTH_BINDING_REQUIRED', 'A phone number must be bound');
    }
    const known = proof && findAccount(state, 'phone', proof.identifier);
    const { id } = known
      ? bindIdentity(state, known.id, provider, subject)
      : addAccount(state, provider, subject);
    if (proof && !known) bindIdentity(state, id, 'phone', proof.identifier);
    if (!known) referrals.register(id, referralSource);
    return sessions.start(id);
  }

  function bind(asked: Asked) {
    const { provider, subject } = identity(asked);
    return userReply(asked, bindIdentity(state, asked.uid, provider, subject));
  }

  function unbind(asked: Asked) {
    const { provider } = read(OAuthLoginRequestSchema, asked);
    const { identities } = accountsOf(state).get(asked.uid)!;
    const others = identities.filter((each) => each.provider !== provider);
    if (others.length === 0) {
      throw new Refusal(409, 'AUTH_LAST_BINDING', 'No way to sign in would be left');
    }
    return userReply(asked, changeAccount(state, asked.uid, { identities: others }));
  }

  function bindEmail(asked: Asked) {
    const { email, code, verificationId, password } = read(BindEmailRequestSchema, asked);
    codes.redeem(email, 'bind', code, verificationId);
    const account = bindIdentity(state, asked.uid, 'email', email);
    if (!password || account.password) return userReply(asked, account);
    return userReply(asked, changeAccount(state, asked.uid, { password: hashPassword(password) }));
  }

  function bindPhone(asked: Asked) {
    const { phone, code } = read(PhoneCodeRequestSchema, asked);
    codes.redeem(phone, 'sms', code);
    return userReply(asked, bindIdentity(state, asked.uid, 'phone', phone));
  }

  return {
    calls: [
      ['POST', '/auth/oauth/login', 'anyone', login],
      ['POST', '/auth/oauth/complete', 'anyone', complete],
      ['POST', '/auth/oauth/bind', 'user', bind],
      ['POST', '/auth/oauth/unbind', 'user', unbind],
      ['POST', '/auth/email/bind', 'user', bindEmail],
      ['POST', '/auth/phone/bind', 'user', bindPhone],
    ],
  };
};
