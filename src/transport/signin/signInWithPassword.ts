/*
 * Signs in with the password of the account form, as one attempt through submit. If the login
 * request itself finds no such account, the visitor is offered registration in a toast instead of
 * an error; other failures are reported as usual. Accepting the offer carries the identifier over
 * to the register form.
 */
import { createElement } from 'react';
import { errorCommonCode, isHttpError } from '#transport/http/errors.ts';
import { useAuthStore } from '#transport/session/authStore.ts';
import { t } from '#ui/i18n/texts.ts';
import { UserPlusIcon } from '#ui/icons/icons.ts';
import { reportSignInFailure, submit } from './attempt.ts';
import { canRegisterWith } from './capabilities.ts';
import { isEmailAddress } from './identifier.ts';
import type { Login } from './login.ts';
import { changeForm } from './loginStore.ts';

export function signInWithPassword(login: Login): Promise<void> {
  const { account, rememberDevice } = login.store.getState();
  const identifier = account.identifier.trim();
  const { password } = account;
  const credentials = isEmailAddress(identifier)
    ? { email: identifier, password }
    : { phone: identifier, password };
  // The third argument decides how a failure is shown.
  return submit(
    login,
    () => useAuthStore.getState().signIn(credentials, rememberDevice),
    (_, failure) => {
      if (isUnregistered(failure)) offerRegistration(login, identifier);
      else reportSignInFailure(login, failure);
    },
  );
}

/** Loading the account may fail with the same code, so the address counts too. */
const isUnregistered = (failure: unknown): boolean =>
  errorCommonCode(failure) === 'COMMON_ERROR_CODE_NOT_FOUND' &&
  isHttpError(failure) &&
  failure.request?.url === '/auth/login';

function offerRegistration({ store, can, showToast }: Login, identifier: string): void {
  if (!canRegisterWith(can, identifier)) {
    showToast(t('passwordLogin.registrationUnavailable'), 'info');
    return;
  }
  // Checks the state at the click, not when the toast appeared, since an attempt or a session may
  // have begun in between.
  const goRegister = () => {
    const { loading, authed } = useAuthStore.getState();
    if (store.getState().attempt || loading || authed) return;
    // The form is filled before it is shown. Its old password, code and verification id are
    // emptied, because they may belong to another identifier.
    changeForm(store, 'register', { identifier, password: '', code: '', verificationId: '' });
    store.setState({ mode: 'register' });
  };
  showToast(t('passwordLogin.unregistered'), 'info', {
    action: {
      label: t('passwordLogin.goRegister'),
      icon: createElement(UserPlusIcon, { size: 16 }),
      onClick: goRegister,
    },
  });
}
