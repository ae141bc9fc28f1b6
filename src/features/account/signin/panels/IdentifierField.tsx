import { signInApi } from '#features/account/api.ts';
import { useTranslation } from '#i18n/texts.ts';
import { preloadApi } from '#transport/calls/lazyApi.ts';
import { TextField } from '#ui/form/TextField.tsx';
import { isEmailAddress, longestIdentifier, phoneDigits } from '../identifier.ts';
import { useLogin, useLoginState } from '../LoginContext.ts';
import { changeIdentifier, type LoginMode } from '../loginStore.ts';

/** Input for the email address or phone number of a form. */
export function IdentifierField({ form }: { form: LoginMode }) {
  const { t } = useTranslation();
  const { store } = useLogin();
  const { identifier } = useLoginState((state) => state[form]);
  return (
    <TextField
      label={t('login.identifierLabel')}
      placeholder={t('login.identifierPlaceholder')}
      name="username"
      autoComplete="username"
      inputMode="email"
      autoCapitalize="none"
      spellCheck={false}
      maxLength={longestIdentifier}
      required
      value={identifier}
      onChange={({ target: { value } }) => {
        // The identifier is almost complete, so load the code for the next request. A verification code is then sent at
        // once.
        if (isEmailAddress(value) || value.length >= phoneDigits) void preloadApi(signInApi);
        changeIdentifier(store, form, value);
      }}
    />
  );
}
