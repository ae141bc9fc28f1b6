/*
 * Form for signing in with a password, and the way to registration, password reset and the
 * external methods. The fields appear only if the service accepts passwords. The links and
 * external methods stay outside that condition, because `shownMode` also keeps this mode if the
 * service offers neither passwords nor codes. A reset needs a code, so its link depends on
 * `codeSignIn`.
 */
import { useState } from 'react';
import { staySignedIn } from '#features/account/session/staySignedIn.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Checkbox } from '#ui/form/Checkbox.tsx';
import { useLogin, useLoginState } from '../LoginContext.ts';
import { changeForm } from '../loginStore.ts';
import { PasswordInput } from '../PasswordInput.tsx';
import { showMode } from '../showMode.ts';
import { signInWithPassword } from '../signInWithPassword.ts';
import { IdentifierField } from './IdentifierField.tsx';
import { LoginForm } from './LoginForm.tsx';
import { OtherMethods } from './OtherMethods.tsx';
import { RegisterLink } from './RegisterLink.tsx';
import { SubmitButton } from './SubmitButton.tsx';

export function PasswordPanel() {
  const { t } = useTranslation();
  const login = useLogin();
  const { store, can } = login;
  // `changeForm` replaces only the form it names, so this object stays the same while other forms
  // change.
  const { password } = useLoginState((state) => state.account);
  // Passed as a function, not called here, so that React reads the stored choice only for the
  // first render.
  const [stays, setStays] = useState(staySignedIn.read);
  return (
    <LoginForm onSubmit={() => signInWithPassword(login)}>
      {can.passwordSignIn && (
        <>
          <IdentifierField form="account" />
          <PasswordInput
            label={t('login.password')}
            placeholder={t('login.passwordPlaceholder')}
            name="password"
            autoComplete="current-password"
            required
            value={password}
            onChange={(event) => changeForm(store, 'account', { password: event.target.value })}
          />
          <Checkbox
            checked={stays}
            onChange={(checked) => {
              // The state redraws the checkbox, and the next line stores the choice. This happens
              // on the change itself, so the choice is already written when the form is submitted.
              setStays(checked);
              staySignedIn.write(checked);
            }}
          >
            {t('login.rememberDevice')}
          </Checkbox>
          <SubmitButton>{t('login.signIn')}</SubmitButton>
        </>
      )}
      <div className="flex flex-wrap justify-between gap-x-4 gap-y-2">
        <RegisterLink />
        {can.codeSignIn && (
          <Button
            variant="link"
            className="shrink text-left"
            onClick={() => showMode(login, 'reset')}
          >
            {t('login.forgotPassword')}
          </Button>
        )}
      </div>
      <OtherMethods />
    </LoginForm>
  );
}
