import {
  ChangePasswordRequestSchema,
  GetPasswordStatusResponseSchema,
  ResetPasswordRequestSchema,
  ResetPasswordWithPhoneRequestSchema,
  SetPasswordRequestSchema,
} from '#schema/vorlane/identity/v1/password_pb.ts';
import type { Asked, Family } from '../ground/calls.ts';
import { read, reply } from '../ground/messages.ts';
import { hashPassword, isPassword } from '../ground/password.ts';
import { Refusal } from '../ground/refusal.ts';
import { accountsOf, changeAccount, knownAccount } from './accounts.ts';

/** Choosing a password; a new one ends the sessions of the old one. */
export const passwords: Family = ({ state, codes, sessions }) => {
  function choose(uid: number, newPassword: string) {
    const password = hashPassword(newPassword);
    sessions.endAll(uid);
    changeAccount(state, uid, { password });
    return sessions.start(uid);
  }

  function resetByEmail(asked: Asked) {
    const { email, code, verificationId, newPassword } = read(ResetPasswordRequestSchema, asked);
    const { id } = knownAccount(state, 'email', email);
    codes.redeem(email, 'reset_password', code, verificationId);
    return choose(id, newPassword);
  }

  function resetByPhone(asked: Asked) {
    const { phone, code, newPassword } = read(ResetPasswordWithPhoneRequestSchema, asked);
    const { id } = knownAccount(state, 'phone', phone);
    codes.redeem(phone, 'sms', code);
    return choose(id, newPassword);
  }

  function status({ uid }: Asked) {
    const configured = accountsOf(state).get(uid)!.password !== undefined;
    return reply(GetPasswordStatusResponseSchema, { configured });
  }

  function set(asked: Asked) {
    if (accountsOf(state).get(asked.uid)!.password) {
      throw new Refusal(409, 'AUTH_PASSWORD_CONFIGURED', 'The account has a password');
    }
    return choose(asked.uid, read(SetPasswordRequestSchema, asked).newPassword);
  }

  function change(asked: Asked) {
    const { currentPassword, newPassword } = read(ChangePasswordRequestSchema, asked);
    if (!isPassword(currentPassword, accountsOf(state).get(asked.uid)!.password)) {
      throw new Refusal(400, 'AUTH_CREDENTIALS_INVALID', 'The present password is wrong');
    }
    return choose(asked.uid, newPassword);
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
