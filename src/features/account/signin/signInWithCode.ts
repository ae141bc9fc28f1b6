/*
 * Signs in with a code that was sent to an email address or phone number. The email request
 * carries the verification id, while the phone request carries the invitation instead.
 */
import { useAuthStore } from '#features/account/session/authStore.ts';
import { plainIdentifier } from '#models/accounts/plainIdentifier.ts';
import { isEmailAddress } from './identifier.ts';
import { invitationOf } from './invitation.ts';
import type { Login } from './login.ts';
import { isUnregistered, offerRegistration } from './offerRegistration.ts';
import { codeRefusalTexts } from './signInFailure.ts';
import { reportSignInFailure, submitSignIn } from './trySignIn.ts';

export function signInWithCode(login: Login): Promise<void> {
  // The invite code comes from the `newcomer` form, although everything else is read from `sms`.
  const { sms, newcomer } = login.store.getState();
  const { code, verificationId } = sms;
  const identifier = plainIdentifier(sms.identifier);
  const session = useAuthStore.getState();
  return submitSignIn(
    login,
    () =>
      isEmailAddress(identifier)
        ? session.signInWithEmailCode({ email: identifier, code, verificationId })
        : session.signInWithSMS({
            phone: identifier,
            code,
            ...invitationOf(newcomer.inviteCode, login.referral),
          }),
    (failure) => {
      // An unregistered identifier goes to `offerRegistration`. Other failures are reported, with
      // refused data shown as a wrong code.
      if (isUnregistered(failure)) offerRegistration(login, identifier);
      else reportSignInFailure(login, failure, codeRefusalTexts);
    },
  );
}
