import { useState } from 'react';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useTranslation } from '#texts/texts.ts';
import { PasswordForm } from './PasswordForm.tsx';

interface PasswordSheetProps {
  open: boolean;
  /** The account has a password, which must be given to change it. */
  configured: boolean;
  onChanged: () => void;
  onClose: () => void;
}

/** Gives the account a password, or another one. */
export function PasswordSheet({ open, configured, onChanged, onClose }: PasswordSheetProps) {
  const { t } = useTranslation();
  const [saving, setSaving] = useState(false);
  return (
    <FloatingSheet
      open={open}
      onClose={() => !saving && onClose()}
      title={t(configured ? 'settings.changePassword' : 'settings.setPassword')}
      width={400}
      className="vl-sheet--fit"
    >
      <PasswordForm {...{ configured, saving, setSaving, onChanged, onClose }} />
    </FloatingSheet>
  );
}
