/*
 * Sends the new password and the code for the email address or phone number in the reset form. It
 * runs as a normal attempt of `submitSignIn`, so success leads to the next page.
 */
import { useAuthStore } from '#features/account/session/authStore.ts';
import { plainIdentifier } from '#models/accounts/plainIdentifier.ts';
import { isEmailAddress } from './identifier.ts';
import type { Login } from './login.ts';
import { codeRefusalTexts } from './signInFailure.ts';
import { reportSignInFailure, submitSignIn } from './trySignIn.ts';

/** Sets a new password, which also signs the user in. */
export function resetPassword(login: Login): Promise<void> {
  const { reset } = login.store.getState();
  // The values are taken before the attempt starts, so typing during the request doesn't change
  // what is sent.
  const { code, password: newPassword, verificationId, ...form } = reset;
  const identifier = plainIdentifier(form.identifier);
  const session = useAuthStore.getState();
  return submitSignIn(
    login,
    () =>
      isEmailAddress(identifier)
        ? session.resetPassword({ email: identifier, code, newPassword, verificationId })
        : session.resetPasswordWithPhone({ phone: identifier, code, newPassword }),
    (failure) => reportSignInFailure(login, failure, codeRefusalTexts),
  );
}
