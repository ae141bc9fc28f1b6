/*
 * Signs users in with WeChat or Apple, and changes the identities of existing accounts. A known
 * identity gets a session at once. An unknown one takes two requests: login keeps it under a
 * ticket, and complete exchanges the ticket for a new account or attaches the identity to the
 * account of a proven phone number. The handlers for signed-in users change the identities and
 * reply with the updated account.
 */
import { BindEmailRequestSchema } from '#schema/vorlane/identity/v1/binding_pb.ts';
import {
  CompleteOAuthLoginRequestSchema,
  OAuthLoginRequestSchema,
  OAuthLoginResponseSchema,
} from '#schema/vorlane/identity/v1/oauth_pb.ts';
import { PhoneCodeRequestSchema } from '#schema/vorlane/identity/v1/sign_in_pb.ts';
import type { Controller } from '../controller.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import { hashPassword } from '../core/password.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { Tickets } from '../core/tickets.ts';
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

/** Handles requests to sign in with another provider, and to add identities to an account. */
export const external: Controller = (context) => {
  const { state, codes, sessions } = context;
  const referrals = new Referrals(context);
  // Connects login with complete. The ticket stands for the identity, so the client doesn't send
  // the credential again.
  const newcomers = new Tickets<{ provider: Provider; subject: string }>(600);

  /**
   * Returns the identity for a credential. This service can't ask the provider who the user is, so each credential
   * counts as a different person.
   */
  function identity(call: ApiRequest) {
    const { provider, credential } = read(OAuthLoginRequestSchema, call);
    const proof = credential?.credential;
    // An authorization code has its value in a different field from the other credentials. Without
    // any credential, the subject is undefined and the next check rejects the request.
    const subject = proof?.case === 'authorizationCode' ? proof.value.code : proof?.value?.token;
    // This check also narrows the provider to the two literal types, which the return type passes
    // on to the callers.
    if ((provider !== 'wechat' && provider !== 'apple') || !subject) {
      throw new HttpError(400, 'AUTH_CREDENTIAL_INVALID', 'The credential is not valid');
    }
    return { provider, subject } as const;
  }

  function login(call: ApiRequest) {
    const { provider, subject } = identity(call);
    const account = findAccount(state, provider, subject);
    if (account) return sessions.start(account.id);
    // No account exists yet at this point. The required provider only tells the client what to ask
    // for; complete enforces the same rule, so keep the two in step.
    const onboarding = {
      ticket: newcomers.issue({ provider, subject }),
      requiredBindingProvider: provider === 'wechat' ? 'phone' : '',
      expiresInSeconds: newcomers.lifetimeSeconds,
    };
    return reply(OAuthLoginResponseSchema, { result: { case: 'onboarding', value: onboarding } });
  }

  function complete(call: ApiRequest) {
    const request = read(CompleteOAuthLoginRequestSchema, call);
    const { ticket, bindingProof, inviteCode, referralSource } = request;
    const phone = bindingProof?.proof.value;
    function join() {
      // Checked before the ticket is redeemed, so that a refused invite doesn't touch the ticket.
      checkInvite(state, inviteCode);
      const { provider, subject } = newcomers.redeem(ticket);
      // Can't come earlier, because only the ticket tells which provider the user came from.
      if (provider === 'wechat' && !phone) {
        throw new HttpError(400, 'AUTH_BINDING_REQUIRED', 'A phone number must be bound');
      }
      // There are three cases. A number with an account gets the new identity added to that
      // account. A number without one leads to a new account, to which the number is bound
      // afterwards. Without a number, as Apple permits, the new account has just the one identity.
      const account = phone && findAccount(state, 'phone', phone.identifier);
      const { id } = account
        ? bindIdentity(state, account.id, provider, subject)
        : addAccount(state, provider, subject);
      if (phone && !account) bindIdentity(state, id, 'phone', phone.identifier);
      if (!account) referrals.register(id, referralSource);
      return id;
    }
    // Without a phone number there is no code to redeem, so join runs through codes.once instead.
    if (!phone) return sessions.start(codes.once(call, join));
    const { identifier, code } = phone;
    return sessions.start(codes.redeem(call, { to: identifier, purpose: 'sms', code }, join));
  }

  function bind(call: ApiRequest) {
    const { provider, subject } = identity(call);
    return userReply(call, bindIdentity(state, call.uid, provider, subject));
  }

  function unbind(call: ApiRequest) {
    const { provider } = read(OAuthLoginRequestSchema, call);
    const { identities } = accountsOf(state).get(call.uid)!;
    // With WeChat and phone bound, unbinding WeChat leaves the phone. With only the phone bound,
    // unbinding it would leave nothing, so the request fails. A provider that isn't bound changes
    // nothing in the list.
    const others = identities.filter((each) => each.provider !== provider);
    if (others.length === 0) {
      throw new HttpError(
        409,
        'AUTH_LAST_BINDING',
        'This is the only way to sign in to the account',
      );
    }
    return userReply(call, changeAccount(state, call.uid, { identities: others }));
  }

  // Reads the account again, so that the reply shows what the redeem callback changed.
  const ownReply = (call: ApiRequest) => userReply(call, accountsOf(state).get(call.uid)!);

  async function bindEmail(call: ApiRequest) {
    const request = read(BindEmailRequestSchema, call);
    const { email, code, verificationId } = request;
    // Hashed before redeem, whose callback is synchronous. Without a password in the request, the
    // value stays falsy and the callback skips it.
    const password = request.password && (await hashPassword(request.password));
    codes.redeem(call, { to: email, purpose: 'bind', code, verificationId }, () => {
      const account = bindIdentity(state, call.uid, 'email', email);
      // An account that already has a password keeps it.
      if (password && !account.password) changeAccount(state, call.uid, { password });
    });
    return ownReply(call);
  }

  function bindPhone(call: ApiRequest) {
    const { phone, code } = read(PhoneCodeRequestSchema, call);
    codes.redeem(call, { to: phone, purpose: 'sms', code }, () => {
      bindIdentity(state, call.uid, 'phone', phone);
    });
    return ownReply(call);
  }

  // The first two paths serve users without a session. The others rely on the user id of the call.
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
