/*
 * Creates an account from the registration form and signs the user in through `submitSignIn`. The
 * name and the identifier are checked first, so a refusal there costs no request. Email addresses
 * and phone numbers then go to different session methods, and only the email request carries the
 * verification id.
 */
import { useAuthStore } from '#features/account/session/authStore.ts';
import {
  isDisplayNameTooLong,
  MAX_DISPLAY_NAME_LENGTH,
} from '#features/account/user/displayName.ts';
import { t } from '#i18n/texts.ts';
import { plainIdentifier } from '#models/accounts/plainIdentifier.ts';
import { errorCode } from '#transport/failures/errors.ts';
import { canRegisterWith } from './capabilities.ts';
import { isEmailAddress } from './identifier.ts';
import { invitationOf } from './invitation.ts';
import type { Login } from './login.ts';
import { changeForm } from './loginStore.ts';
import { fieldError, codeRefusalTexts } from './signInFailure.ts';
import { showRefusal, reportSignInFailure, submitSignIn } from './trySignIn.ts';

export async function register(login: Login): Promise<void> {
  const { store, can, referral, showToast } = login;
  const { register: form } = store.getState();
  const { username, password, code } = form;
  // These checks run before `submitSignIn`, so their errors also come before the agreement check
  // in `trySignIn`.
  if (isDisplayNameTooLong(username)) {
    const reason = t('common.userNameTooLong', { max: MAX_DISPLAY_NAME_LENGTH });
    showRefusal(login, fieldError('common.userNameTooLong', reason));
    return;
  }
  const identifier = plainIdentifier(form.identifier);
  if (!canRegisterWith(can, identifier)) {
    showRefusal(login, fieldError('login.registrationMethodUnavailable'));
    return;
  }
  const invitation = invitationOf(form.inviteCode, referral);
  const registration = {
    username,
    password,
    code,
    invite_code: invitation.inviteCode,
    ...invitation.referral,
  };
  const session = useAuthStore.getState();
  await submitSignIn(
    login,
    () =>
      isEmailAddress(identifier)
        ? session.register({
            ...registration,
            email: identifier,
            verification_id: form.verificationId,
          })
        : session.registerWithPhone({ ...registration, phone: identifier }),
    (failure) => {
      // Only a phone number with this one error code goes on below. Every other failure is
      // reported as usual.
      if (isEmailAddress(identifier) || errorCode(failure) !== 'AUTH_BINDING_CONFLICT') {
        reportSignInFailure(login, failure, codeRefusalTexts);
        return;
      }
      // The phone number moves to the password form with the password emptied. This path skips
      // `reportSignInFailure`, so the user gets an info toast instead of an error.
      changeForm(store, 'account', { identifier, password: '' });
      store.setState({ mode: 'account' });
      showToast(t('login.phonePasswordAlreadySet'), 'info');
    },
  );
}
