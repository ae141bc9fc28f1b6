/*
 * Form for setting a new password with a code sent to the user's contact. The fields share `reset`
 * in the store, and changing the contact there clears the code.
 */
import { useTranslation } from '#i18n/texts.ts';
import { useLogin } from '../LoginContext.ts';
import { resetPassword } from '../resetPassword.ts';
import { BackToSignIn } from './BackToSignIn.tsx';
import { CodeField } from './CodeField.tsx';
import { IdentifierField } from './IdentifierField.tsx';
import { LoginForm } from './LoginForm.tsx';
import { NewPasswordField } from './NewPasswordField.tsx';
import { SubmitButton } from './SubmitButton.tsx';

export function ResetPanel() {
  const { t } = useTranslation();
  // The fields write to the store of this context, so `resetPassword` needs no values from the
  // panel.
  const login = useLogin();
  return (
    <LoginForm onSubmit={() => resetPassword(login)}>
      <IdentifierField form="reset" />
      <CodeField form="reset" />
      <NewPasswordField form="reset" label={t('login.newPassword')} />
      <SubmitButton>{t('login.resetSubmit')}</SubmitButton>
      <BackToSignIn />
    </LoginForm>
  );
}
