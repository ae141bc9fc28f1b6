/*
 * Form for creating an account from a contact, the code sent there, a name and a password. All
 * fields edit `register` in the store, so text that was filled in before the panel opened is shown
 * at once. This can be the identifier from `offerRegistration` or the invite code from
 * `startWithReferral`.
 */
import { useTranslation } from '#i18n/texts.ts';
import { DisplayNameField } from '../../DisplayNameField.tsx';
import { asksForInviteCode } from '../invitation.ts';
import { useLogin, useLoginState } from '../LoginContext.ts';
import { changeForm } from '../loginStore.ts';
import { register } from '../register.ts';
import { BackToSignIn } from './BackToSignIn.tsx';
import { CodeField } from './CodeField.tsx';
import { IdentifierField } from './IdentifierField.tsx';
import { InviteCodeField } from './InviteCodeField.tsx';
import { LoginForm } from './LoginForm.tsx';
import { NewPasswordField } from './NewPasswordField.tsx';
import { SubmitButton } from './SubmitButton.tsx';

export function RegisterPanel() {
  const { t } = useTranslation();
  const login = useLogin();
  // Takes the whole state because `asksForInviteCode` needs `inviteDemanded` and `config`. If the
  // service demands a code after a refused attempt, the field appears without a reload.
  const state = useLoginState((all) => all);
  return (
    <LoginForm onSubmit={() => register(login)}>
      <IdentifierField form="register" />
      <CodeField form="register" />
      <DisplayNameField
        label={t('login.username')}
        placeholder={t('login.usernamePlaceholder')}
        name="nickname"
        minLength={2}
        required
        value={state.register.username}
        onChange={(event) => changeForm(login.store, 'register', { username: event.target.value })}
      />
      <NewPasswordField form="register" label={t('login.password')} />
      {asksForInviteCode(state, login.referral) && <InviteCodeField form="register" />}
      <SubmitButton>{t('login.registerSubmit')}</SubmitButton>
      <BackToSignIn />
    </LoginForm>
  );
}
