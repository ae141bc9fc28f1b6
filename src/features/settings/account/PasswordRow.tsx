import { useState } from 'react';
import { PasswordSheet } from '#features/account/signin/account/PasswordSheet.tsx';
import { Button } from '#ui/base/Button.tsx';
import { useTranslation } from '#texts/texts.ts';
import { KeyRoundIcon } from '#ui/icons/icons.ts';
import { SettingsRow } from '../SettingsRow.tsx';
import type { usePasswordStatus } from './usePasswordStatus.ts';

const statusKeys = {
  loading: 'common.loading',
  failed: 'settings.passwordStatusUnavailable',
  configured: 'settings.configured',
  missing: 'settings.notConfigured',
} as const;

export function PasswordRow({
  status,
  reload,
  markConfigured,
}: ReturnType<typeof usePasswordStatus>) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  const configured = status === 'configured';
  const change = (
    <Button variant="secondary" size="sm" aria-haspopup="dialog" onClick={() => setOpen(true)}>
      {t(configured ? 'settings.changePassword' : 'settings.setPassword')}
    </Button>
  );
  const retry = (
    <Button variant="secondary" size="sm" onClick={reload}>
      {t('common.retry')}
    </Button>
  );
  const actions = { loading: undefined, failed: retry, configured: change, missing: change };
  return (
    <>
      <SettingsRow
        icon={KeyRoundIcon}
        label={t('login.password')}
        value={t(statusKeys[status])}
        action={actions[status]}
      />
      <PasswordSheet
        open={open}
        configured={configured}
        onChanged={markConfigured}
        onClose={() => setOpen(false)}
      />
    </>
  );
}
