import { useState } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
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
  const [binding, setBinding] = useState(false);
  return (
    <FloatingSheet
      open={mode !== undefined}
      onClose={() => !binding && onClose()}
      title={t(mode === 'phone' ? 'settings.bindPhone' : 'settings.bindEmail')}
      width={400}
      className="vl-sheet--fit"
    >
      {mode && <BindContactForm {...{ mode, binding, setBinding, onClose }} {...form} />}
    </FloatingSheet>
  );
}
