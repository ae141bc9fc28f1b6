import { useTranslation } from '#i18n/texts.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import type { ContactMode } from './bindContact.ts';
import { BindContactForm } from './BindContactForm.tsx';

interface BindContactSheetProps {
  /** Closed without one. */
  mode?: ContactMode;
  passwordConfigured: boolean;
  /** The account got its first password together with the address. */
  onPasswordConfigured: () => void;
  onClose: () => void;
}

/** Adds an address or a number with which the user can sign in. */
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
