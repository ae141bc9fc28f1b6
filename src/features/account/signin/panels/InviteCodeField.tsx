/*
 * Edits the invite code of the registration form or of `newcomer`, which serves the other sign-in
 * methods. Typed text passes through `toInviteCode`, so the store receives it in upper case.
 */
import { useTranslation } from '#i18n/texts.ts';
import { TextField } from '#ui/form/TextField.tsx';
import { cleanTyping } from '../cleanTyping.ts';
import { toInviteCode } from '../invitation.ts';
import { useLogin, useLoginState } from '../LoginContext.ts';
import { changeForm } from '../loginStore.ts';

interface InviteCodeFieldProps {
  form: 'register' | 'newcomer';
  /** Set if the user can't continue without an invite code. In that case, the field gets the focus when it appears. */
  required?: boolean;
}

/**
 * Defined outside the component so that the `ref` stays the same function between renders. React
 * calls a new `ref` function after each render, which would pull the focus back here while the
 * user types elsewhere.
 */
const focus = (field: HTMLInputElement | null) => field?.focus();

export function InviteCodeField({ form, required }: InviteCodeFieldProps) {
  const { t } = useTranslation();
  const { store } = useLogin();
  const { inviteCode } = useLoginState((state) => state[form]);
  return (
    <TextField
      ref={required ? focus : undefined}
      label={t('login.inviteCode')}
      placeholder={t('login.inviteCodePlaceholder')}
      name="invite-code"
      autoComplete="off"
      autoCapitalize="characters"
      spellCheck={false}
      required={required}
      value={inviteCode}
      {...cleanTyping(toInviteCode, (typed) => changeForm(store, form, { inviteCode: typed }))}
    />
  );
}
