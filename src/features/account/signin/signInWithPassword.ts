/*
 * Signs in with the password form through `submitSignIn`, which handles the agreement check, the
 * loading state and the next page.
 */
import { useAuthStore } from '#features/account/session/authStore.ts';
import { plainIdentifier } from '#models/accounts/plainIdentifier.ts';
import { isEmailAddress } from './identifier.ts';
import type { Login } from './login.ts';
import { isUnregistered, offerRegistration } from './offerRegistration.ts';
import { reportSignInFailure, submitSignIn } from './trySignIn.ts';

export function signInWithPassword(login: Login): Promise<void> {
  const { account } = login.store.getState();
  const identifier = plainIdentifier(account.identifier);
  const { password } = account;
  // The service gets the identifier under exactly one key, `email` or `phone`.
  const credentials = isEmailAddress(identifier)
    ? { email: identifier, password }
    : { phone: identifier, password };
  return submitSignIn(
    login,
    () => useAuthStore.getState().signIn(credentials),
    (failure) => {
      // The report gets no method texts here, so refused data falls back to `login.detailsWrong`,
      // which marks the password field.
      if (isUnregistered(failure)) offerRegistration(login, identifier);
      else reportSignInFailure(login, failure);
    },
  );
}
