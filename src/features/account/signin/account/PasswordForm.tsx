/*
 * Sets an account's first password or changes the existing one, depending on configured. The typed
 * values live in local state, and submit passes the matching store action to save, which runs it.
 * After a success come the toast, onChanged and onClose, in that order.
 */
import { useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { ownEmail } from '#features/account/session/user.ts';
import { Button } from '#ui/base/Button.tsx';
import { useTranslation } from '#texts/texts.ts';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import type { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { PasswordInput } from '../PasswordInput.tsx';

interface PasswordFormProps extends ReturnType<typeof useSaving> {
  configured: boolean;
  onChanged: () => void;
  onClose: () => void;
}

/** Forgets what was typed when its sheet closes. */
export function PasswordForm({ configured, saving, save, onChanged, onClose }: PasswordFormProps) {
  const { t } = useTranslation();
  const showToast = useToast();
  const { user, setPassword, changePassword } = useAuthStore();
  const [currentPassword, setCurrentPassword] = useState('');
  const [newPassword, setNewPassword] = useState('');
  const [repeated, setRepeated] = useState('');
  // Becomes true when the repeated field is first left and stays so. Until then no mismatch is
  // shown, so the user isn't corrected while still typing. Afterwards the message follows each
  // keystroke in either field.
  const [leftRepeated, setLeftRepeated] = useState(false);
  const matches = repeated === newPassword;
  // Two empty fields match each other, so the length check is what blocks an empty form. With a
  // configured password, "abcdefgh" typed twice is still not enough until the current password is
  // filled in.
  const canSave = (!configured || currentPassword !== '') && newPassword.length >= 8 && matches;

  async function submit(): Promise<void> {
    // Applies the button's condition to submit events that come about in another way.
    if (!canSave) return;
    // Wrapped in a function, so that the request starts only when save calls it.
    const change = () =>
      configured ? changePassword({ currentPassword, newPassword }) : setPassword({ newPassword });
    // After a failure the form stays open with everything that was typed, so the user can try
    // again.
    if (!(await save(change, t('common.saveFailed')))) return;
    showToast(
      t(configured ? 'settings.passwordChangedToast' : 'settings.passwordSetToast'),
      'success',
    );
    onChanged();
    onClose();
  }

  return (
    <form
      className="grid gap-4"
      onSubmit={(event) => {
        // Without this, the browser would submit the form itself and reload the page.
        event.preventDefault();
        void submit();
      }}
    >
      {/* Tells password managers whose password this is. */}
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
      <SheetActions busy={saving} onCancel={onClose}>
        <Button type="submit" loading={saving} disabled={!canSave}>
          {t('common.save')}
        </Button>
      </SheetActions>
    </form>
  );
}
