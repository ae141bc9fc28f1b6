/*
 * Passes a sign-in from one program to another by means of a ticket. The issuing handlers store a
 * user id together with a challenge, and redeem starts a session only for a verifier whose hash
 * equals that challenge. The command line and the mini program differ in how they determine the
 * user, but share the ticket store and the exchange.
 */
import { createHash } from 'node:crypto';
import {
  CreateCliLoginTicketRequestSchema,
  CreateCliLoginTicketResponseSchema,
  ExchangeCliLoginTicketRequestSchema,
} from '#schema/vorlane/identity/v1/cli_login_pb.ts';
import {
  ExchangeWechatMiniProgramLoginRequestSchema,
  WechatMiniProgramPhoneLoginRequestSchema,
  WechatMiniProgramPhoneLoginResponseSchema,
} from '#schema/vorlane/identity/v1/mini_program_pb.ts';
import type { Controller } from '../controller.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { Tickets } from '../core/tickets.ts';
import { addAccount, checkInvite, findAccount } from './accounts.ts';

/** Handles sign-ins in which one program gets a ticket, and another program exchanges the ticket for a session. */
export const handoff: Controller = ({ state, sessions }) => {
  const tickets = new Tickets<{ uid: number; challenge: string }>(120);

  function redeem(ticket: string, verifier: string) {
    // The ticket has to be redeemed first, because the challenge is stored with it.
    const { uid, challenge } = tickets.redeem(ticket);
    // The challenge must be the SHA-256 hash in base64url without padding, which is 43 characters
    // for 32 bytes. A hash in hex or with a trailing equals sign never matches.
    if (createHash('sha256').update(verifier).digest('base64url') !== challenge) {
      throw new HttpError(400, 'AUTH_TICKET_INVALID', 'The verifier does not belong to the ticket');
    }
    return sessions.start(uid);
  }

  function createCliTicket(call: ApiRequest) {
    const { codeChallenge } = read(CreateCliLoginTicketRequestSchema, call);
    // The user id comes from the session of the call, not from the message. The challenge is
    // stored unchecked for its format, so a malformed one only shows up as a failed exchange.
    return reply(CreateCliLoginTicketResponseSchema, {
      ticket: tickets.issue({ uid: call.uid, challenge: codeChallenge }),
      expiresInSeconds: tickets.lifetimeSeconds,
    });
  }

  function exchangeCliTicket(call: ApiRequest) {
    const { ticket, codeVerifier } = read(ExchangeCliLoginTicketRequestSchema, call);
    return redeem(ticket, codeVerifier);
  }

  /**
   * Signs in a user of the mini program. This service can't ask WeChat who the user is, so each phone code counts as a
   * different person.
   */
  function loginInMiniProgram(call: ApiRequest) {
    const request = read(WechatMiniProgramPhoneLoginRequestSchema, call);
    // Runs before the lookup, so it applies to returning users too.
    checkInvite(state, request.inviteCode);
    const person = request.phoneCode;
    if (!person) throw new HttpError(400, 'AUTH_CREDENTIAL_INVALID', 'The request needs a code');
    // The account is created now and not at the exchange, so it remains even if the ticket is
    // never used. The same code finds the same account again.
    const account = findAccount(state, 'wechat', person) ?? addAccount(state, 'wechat', person);
    return reply(WechatMiniProgramPhoneLoginResponseSchema, {
      loginCode: tickets.issue({ uid: account.id, challenge: request.codeChallenge }),
      expiresInSeconds: tickets.lifetimeSeconds,
    });
  }

  function exchangeMiniProgramLogin(call: ApiRequest) {
    const request = read(ExchangeWechatMiniProgramLoginRequestSchema, call);
    return redeem(request.loginCode, request.codeVerifier);
  }

  // Creating a command line ticket needs a signed-in user. The exchanges are open to anyone,
  // because the receiving program has no session yet.
  return {
    calls: [
      ['POST', '/auth/cli/tickets', 'user', createCliTicket],
      ['POST', '/auth/cli/tickets:exchange', 'anyone', exchangeCliTicket],
      ['POST', '/auth/wechat/miniprogram/login', 'anyone', loginInMiniProgram],
      ['POST', '/auth/wechat/miniprogram/exchange', 'anyone', exchangeMiniProgramLogin],
    ],
  };
};
