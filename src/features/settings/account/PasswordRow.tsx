/*
 * Turns the loaded password status into a row that is loading, failed with a retry, or known with
 * a button to the password sheet. The parent owns the status, and this row updates it after a
 * change.
 */
import { useState } from 'react';
import { PasswordSheet } from '#features/account/signin/binding/PasswordSheet.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { KeyRoundIcon } from '#ui/icons/icons.ts';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import type { Loaded } from '#ui/status/useLoaded.ts';
import { SettingsRow } from '../SettingsRow.tsx';

/** Shows whether the account has a password, and lets the user set or change it. */
export function PasswordRow({ configured }: { configured: Loaded<boolean> }) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  const { value, error, reload, replace } = configured;
  const row = { icon: KeyRoundIcon, label: t('login.password') };

  // Tests for undefined because false is a real answer: there is no password. A known value also
  // wins over an error.
  if (value === undefined) {
    // Neither a value nor an error means that the status is still loading.
    if (error === undefined) return <SettingsRow {...row} value={t('common.loading')} />;
    return (
      <SettingsRow
        {...row}
        value={<ErrorNotice message={t('settings.passwordStatusUnavailable')} onRetry={reload} />}
      />
    );
  }
  // Setting and changing a password both end with one in place, so onChanged always stores true.
  return (
    <>
      <SettingsRow
        {...row}
        value={t(value ? 'settings.configured' : 'settings.notConfigured')}
        action={
          <Button
            variant="secondary"
            size="sm"
            aria-haspopup="dialog"
            onClick={() => setOpen(true)}
          >
            {t(value ? 'settings.changePassword' : 'settings.setPassword')}
          </Button>
        }
      />
      <PasswordSheet
        open={open}
        configured={value}
        onChanged={() => replace(true)}
        onClose={() => setOpen(false)}
      />
    </>
  );
}
