/*
 * Edits the identifier of whichever form it is given, directly in the page's store. Each change is
 * a single update, so the identifier and the code that belongs to it can't drift apart.
 */
import { TextField } from '#ui/form/TextField.tsx';
import { useTranslation } from '#ui/i18n/texts.ts';
import { longestIdentifier } from '../identifier.ts';
import { useLogin, useLoginState } from '../LoginContext.ts';
import { changeForm, type LoginMode } from '../loginStore.ts';

/** The address or number that a form is about. A code sent to another one is worth nothing. */
export function IdentifierField({ form }: { form: LoginMode }) {
  const { t } = useTranslation();
  const { store } = useLogin();
  const { identifier } = useLoginState((state) => state[form]);
  // For every form but 'account', a keystroke also empties the code and its verification id.
  const withoutCode = form === 'account' ? {} : { code: '', verificationId: '' };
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
      onChange={(event) =>
        changeForm(store, form, { identifier: event.target.value, ...withoutCode })
      }
    />
  );
}
