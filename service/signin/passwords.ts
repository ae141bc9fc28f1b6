/*
 * Replaces or reports a user's password. The user is proven by a one-time code, by a session while
 * no password exists, or by the current password. Each change first hashes the new password, then
 * goes through setPassword, and finally starts a new session from the id that setPassword returns.
 */
import {
  ChangePasswordRequestSchema,
  GetPasswordStatusResponseSchema,
  ResetPasswordRequestSchema,
  ResetPasswordWithPhoneRequestSchema,
  SetPasswordRequestSchema,
} from '#schema/vorlane/identity/v1/password_pb.ts';
import type { Controller } from '../controller.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import { hashPassword } from '../core/password.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { accountsOf, changeAccount, isPasswordOf, requireAccount } from './accounts.ts';

/**
 * Handles requests to set, change and reset a password. Hashing comes before the checks, because the account may change
 * while a password is hashed.
 */
export const passwords: Controller = ({ state, codes, sessions }) => {
  /** Sets the password, and ends all sessions of the user. Returns the user's id, for the new session. */
  function setPassword(uid: number, password: string) {
    // Otherwise, a repeated sign-in request would still open a session.
    codes.forgetOutcomes(uid);
    // Must happen before the caller starts the new session, which would otherwise be deleted along
    // with the old ones.
    sessions.endAll(uid);
    changeAccount(state, uid, { password });
    return uid;
  }

  async function resetByEmail(call: ApiRequest) {
    const { email, code, verificationId, newPassword } = read(ResetPasswordRequestSchema, call);
    // Awaited before redeem, because the reset callback is synchronous and its result is used
    // directly as the user id.
    const password = await hashPassword(newPassword);
    const proof = { to: email, purpose: 'reset_password', code, verificationId } as const;
    // Only defined here. The account is looked up and changed when redeem calls the function.
    const reset = () => setPassword(requireAccount(state, 'email', email).id, password);
    return sessions.start(codes.redeem(call, proof, reset));
  }

  async function resetByPhone(call: ApiRequest) {
    const { phone, code, newPassword } = read(ResetPasswordWithPhoneRequestSchema, call);
    const password = await hashPassword(newPassword);
    const reset = () => setPassword(requireAccount(state, 'phone', phone).id, password);
    return sessions.start(codes.redeem(call, { to: phone, purpose: 'sms', code }, reset));
  }

  function status({ uid }: ApiRequest) {
    // Only tells whether a hash is stored; the hash itself stays out of the reply.
    const configured = accountsOf(state).get(uid)!.password !== undefined;
    return reply(GetPasswordStatusResponseSchema, { configured });
  }

  async function set(call: ApiRequest) {
    const password = await hashPassword(read(SetPasswordRequestSchema, call).newPassword);
    // Read after the hashing, with no await before the password is stored. Of two simultaneous
    // requests, the second therefore sees the password of the first and fails.
    if (accountsOf(state).get(call.uid)!.password) {
      throw new HttpError(409, 'AUTH_PASSWORD_CONFIGURED', 'The account already has a password');
    }
    return sessions.start(setPassword(call.uid, password));
  }

  async function change(call: ApiRequest) {
    const { currentPassword, newPassword } = read(ChangePasswordRequestSchema, call);
    const password = await hashPassword(newPassword);
    // The comparison is the last await. Once it succeeds, the old sessions end and the new
    // password is stored without a pause.
    if (!(await isPasswordOf(state, call.uid, currentPassword))) {
      throw new HttpError(400, 'AUTH_CREDENTIALS_INVALID', 'The current password is wrong');
    }
    // The session that sent this request ends too, so the client must continue with the tokens
    // from this reply.
    return sessions.start(setPassword(call.uid, password));
  }

  return {
    calls: [
      ['POST', '/auth/password/reset', 'anyone', resetByEmail],
      ['POST', '/auth/password/reset-phone', 'anyone', resetByPhone],
      ['GET', '/auth/password/status', 'user', status],
      ['POST', '/auth/password/set', 'user', set],
      ['POST', '/auth/password/change', 'user', change],
    ],
  };
};
