/*
 * Sets a first password or replaces an existing one, depending on `configured`. The typed text
 * lives in local state, and `submit` picks the matching store call and runs it through the `save`
 * that the parent passes in. Because `saving` comes from the same place, the surrounding sheet
 * knows about a running request and refuses to close meanwhile. A failure keeps the form open,
 * while a success shows a toast, reports the change and closes the sheet.
 */
import { useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { ownEmail } from '#features/account/user/user.ts';
import { useTranslation } from '#i18n/texts.ts';
import { errorCode } from '#transport/failures/errors.ts';
import { Form, type ServerFieldError } from '#ui/form/Form.tsx';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import type { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { PasswordInput } from '../PasswordInput.tsx';

interface PasswordFormProps extends ReturnType<typeof useSaving> {
  configured: boolean;
  onChanged: () => void;
  onClose: () => void;
}

/**
 * Form that sets or changes the password. Mounted only while its sheet is open, so that closing the sheet discards the
 * typed text.
 */
export function PasswordForm({ configured, saving, save, onChanged, onClose }: PasswordFormProps) {
  const { t } = useTranslation();
  const showToast = useToast();
  const { user, setPassword, changePassword } = useAuthStore();
  const [currentPassword, setCurrentPassword] = useState('');
  const [newPassword, setNewPassword] = useState('');
  const [repeated, setRepeated] = useState('');
  // The name `password` in this error matches the `name` of the input for the current password,
  // not that of the new one.
  const [refused, setRefused] = useState<ServerFieldError>();
  // Turns true when the user first leaves the repeated field and stays true. The mismatch is
  // therefore not reported during the first typing, but follows each keystroke afterwards.
  const [leftRepeated, setLeftRepeated] = useState(false);
  const matches = repeated === newPassword;
  // Without a configured password, the current one isn't required. For example, 'abcdefgh' typed
  // twice can then be saved, but 'abcdefg' can't, because it has 7 characters.
  const canSave = (!configured || currentPassword !== '') && newPassword.length >= 8 && matches;

  async function submit(): Promise<boolean> {
    if (!canSave) return false;
    const change = () =>
      configured ? changePassword({ currentPassword, newPassword }) : setPassword({ newPassword });
    const saved = await save(change, (failure) => {
      // The user has set a password on another device, so the form must now ask for the current password.
      if (errorCode(failure) === 'AUTH_PASSWORD_CONFIGURED') onChanged();
      if (errorCode(failure) === 'AUTH_CREDENTIALS_INVALID')
        setRefused({ name: 'password', reason: t('settings.currentPasswordWrong') });
      return t('common.saveFailed');
    });
    // Leaves the form mounted with its typed text, so that the user can correct it and try again.
    if (!saved) return false;
    // `configured` is still the value from the render in which the user submitted, so the text
    // fits the operation that has just run, even if `onChanged` makes the parent pass a new value.
    showToast(
      t(configured ? 'settings.passwordChangedToast' : 'settings.passwordSetToast'),
      'success',
    );
    onChanged();
    onClose();
    return true;
  }

  return (
    <Form className="grid gap-4" refused={refused} onSubmit={submit}>
      {/* Tells password managers to which account the password belongs. */}
      <input
        hidden
        readOnly
        autoComplete="username"
        value={(user && ownEmail(user)) || user?.phone || ''}
      />
      {configured && (
        <PasswordInput
          label={t('settings.currentPassword')}
          placeholder={t('settings.currentPassword')}
          name="password"
          autoComplete="current-password"
          data-autofocus
          value={currentPassword}
          onChange={(event) => setCurrentPassword(event.target.value)}
        />
      )}
      <PasswordInput
        label={t('login.newPassword')}
        placeholder={t('login.passwordPlaceholder')}
        autoComplete="new-password"
        minLength={8}
        data-autofocus={configured ? undefined : ''}
        value={newPassword}
        onChange={(event) => setNewPassword(event.target.value)}
      />
      <PasswordInput
        label={t('settings.confirmPassword')}
        placeholder={t('settings.confirmPasswordPlaceholder')}
        autoComplete="new-password"
        error={leftRepeated && !matches && <output>{t('settings.passwordMismatch')}</output>}
        value={repeated}
        onChange={(event) => setRepeated(event.target.value)}
        onBlur={() => setLeftRepeated(true)}
      />
      <SheetActions busy={saving} disabled={!canSave} onCancel={onClose} />
    </Form>
  );
}
