import { createElement } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { t } from '#i18n/texts.ts';
import { errorCommonCode, isHttpError } from '#transport/failures/errors.ts';
import { UserPlusIcon } from '#ui/icons/icons.ts';
import { canRegisterWith } from './capabilities.ts';
import type { Login } from './login.ts';
import { changeForm } from './loginStore.ts';

const signInCalls = ['/auth/login', '/auth/email/code-login'];

/**
 * Whether a sign-in failed because the account doesn't exist. Check the URL, because other requests fail with the same
 * error code.
 */
export const isUnregistered = (failure: unknown): boolean =>
  errorCommonCode(failure) === 'COMMON_ERROR_CODE_NOT_FOUND' &&
  isHttpError(failure) &&
  signInCalls.includes(failure.request?.url ?? '');

/** Tells the user that the account doesn't exist, and offers the registration form. */
export function offerRegistration({ store, can, showToast }: Login, identifier: string): void {
  if (!canRegisterWith(can, identifier)) {
    showToast(t('passwordLogin.registrationUnavailable'), 'info');
    return;
  }
  const goRegister = () => {
    const { loading, authed } = useAuthStore.getState();
    if (store.getState().runningMethod || loading || authed) return;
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
