/*
 * Handles signing in and out: it tells clients which ways are offered, turns credentials or a
 * refresh token into tokens, and ends a session. It finds the account itself and leaves the tokens
 * to the functions of sessions.ts. The routes are open to anyone, since a caller may have no valid
 * session yet.
 */
import { accountsOf } from './accounts.ts';
import type { Family } from './ground/calls.ts';
import { isPassword } from './ground/password.ts';
import { Refusal } from './ground/refusal.ts';
import { endSession, renewSession, startSession } from './sessions.ts';

const everything = {
  loginEnabled: true,
  registrationEnabled: true,
  bindingEnabled: true,
  codeDeliveryEnabled: true,
};

/** Ways into an account, and out of it. */
export const signin: Family = ({ state }) => ({
  calls: [
    [
      'GET',
      '/auth/config',
      'anyone',
      () => ({
        body: {
          edition: 'personal',
          providers: { sms: true, wechat: true },
          providerCapabilities: [
            { provider: 'email', ...everything },
            { provider: 'phone', ...everything },
          ],
        },
      }),
    ],
    [
      'POST',
      '/auth/login',
      'anyone',
      ({ body }) => {
        // Compares the phone number only if no email address was sent.
        const account = accountsOf(state)
          .all()
          .find(({ email, phone }) => (body.email ? email === body.email : phone === body.phone));
        // Gives the same refusal for an unknown account and a wrong password, so the answer
        // doesn't tell which of them was the reason.
        if (!account || !isPassword(String(body.password), account.password)) {
          throw new Refusal(401, 'INVALID_CREDENTIALS', 'The account or the password is wrong');
        }
        return { body: { tokens: startSession(state, account.id) } };
      },
    ],
    [
      'POST',
      '/auth/refresh',
      'anyone',
      ({ body }) => ({ body: { tokens: renewSession(state, String(body.refresh_token)) } }),
    ],
    [
      'POST',
      '/auth/logout',
      'anyone',
      ({ body }) => {
        endSession(state, String(body.refresh_token));
        return { body: {} };
      },
    ],
  ],
});
