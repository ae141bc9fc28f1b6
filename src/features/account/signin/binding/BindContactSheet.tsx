import { useTranslation } from '#i18n/texts.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import type { ContactMode } from './bindContact.ts';
import { BindContactForm } from './BindContactForm.tsx';

interface BindContactSheetProps {
  /** Undefined while the sheet is closed. */
  mode?: ContactMode;
  passwordConfigured: boolean;
  /** Called when the account has got its first password together with the email address. */
  onPasswordConfigured: () => void;
  onClose: () => void;
}

/** Binds an email address or phone number to the account, so that the user can sign in with it. */
export function BindContactSheet({ mode, onClose, ...form }: BindContactSheetProps) {
  const { t } = useTranslation();
  const saving = useSaving();
  return (
    <FloatingSheet
      open={mode !== undefined}
      onClose={() => !saving.saving && onClose()}
      title={t(mode === 'phone' ? 'settings.bindPhone' : 'settings.bindEmail')}
      width={400}
      className="vl-sheet--fit"
    >
      {mode && <BindContactForm {...{ mode, onClose }} {...saving} {...form} />}
    </FloatingSheet>
  );
}
