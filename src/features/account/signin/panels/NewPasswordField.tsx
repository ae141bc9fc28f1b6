/*
 * Input for choosing a password of 8 to 72 characters, used for registration and password resets.
 */
import { useTranslation } from '#i18n/texts.ts';
import { useLogin, useLoginState } from '../LoginContext.ts';
import { changeForm } from '../loginStore.ts';
import { PasswordInput } from '../PasswordInput.tsx';

export function NewPasswordField({ form, label }: { form: 'register' | 'reset'; label: string }) {
  const { t } = useTranslation();
  const { store } = useLogin();
  // The store keeps a password that is too long. With 73 plain letters, the text stays complete,
  // the error appears and the pattern no longer matches, so the user can shorten it.
  const { password } = useLoginState((state) => state[form]);
  return (
    <PasswordInput
      label={label}
      placeholder={t('login.passwordPlaceholder')}
      name="new-password"
      autoComplete="new-password"
      minLength={8}
      // With `maxLength`, the browser would cut off a long pasted password without a message.
      pattern=".{0,72}"
      error={password.length > 72 && t('login.passwordTooLong')}
      required
      value={password}
      onChange={(event) => changeForm(store, form, { password: event.target.value })}
    />
  );
}
