import { useTranslation } from '#i18n/texts.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { PasswordForm } from './PasswordForm.tsx';

interface PasswordSheetProps {
  open: boolean;
  /** Whether the account has a password. If so, the user must enter the current password to change it. */
  configured: boolean;
  onChanged: () => void;
  onClose: () => void;
}

export function PasswordSheet({ open, configured, onChanged, onClose }: PasswordSheetProps) {
  const { t } = useTranslation();
  const saving = useSaving();
  return (
    <FloatingSheet
      open={open}
      onClose={() => !saving.saving && onClose()}
      title={t(configured ? 'settings.changePassword' : 'settings.setPassword')}
      width={400}
      className="vl-sheet--fit"
    >
      <PasswordForm {...{ configured, onChanged, onClose }} {...saving} />
    </FloatingSheet>
  );
}
