/*
 * Signs in with the identifier and code of the sms form, by e-mail or by phone depending on what
 * the trimmed identifier is. The phone request also carries the invitation, whose invite code
 * comes from the newcomer form.
 */
import { useAuthStore } from '#transport/session/authStore.ts';
import { submit } from './attempt.ts';
import { isEmailAddress } from './identifier.ts';
import { invitationOf } from './invitation.ts';
import type { Login } from './login.ts';

export function signInWithCode(login: Login): Promise<void> {
  const { sms, newcomer } = login.store.getState();
  const { code, verificationId } = sms;
  const identifier = sms.identifier.trim();
  const session = useAuthStore.getState();
  return submit(login, () =>
    isEmailAddress(identifier)
      ? session.signInWithEmailCode({ email: identifier, code, verificationId })
      : session.signInWithSMS({
          phone: identifier,
          code,
          ...invitationOf(newcomer.inviteCode, login.referral),
        }),
  );
}
