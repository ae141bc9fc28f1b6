import type { ReactNode } from 'react';
import { Button } from '#ui/base/Button.tsx';
import { useTranslation } from '#i18n/texts.ts';

interface SheetActionsProps {
  busy: boolean;
  /** Disables the main button, for example while the input is incomplete. */
  disabled?: boolean;
  cancelLabel?: string;
  onCancel: () => void;
  /** Called when the user presses the main button. Without `onConfirm`, the button submits the form around it. */
  onConfirm?: () => void;
  /** The text of the main button. The default is "Save". */
  children?: ReactNode;
}

/** The buttons at the bottom of a dialog: one to cancel, and the main button. */
export function SheetActions({
  busy,
  disabled,
  cancelLabel,
  onCancel,
  onConfirm,
  children,
}: SheetActionsProps) {
  const { t } = useTranslation();
  return (
    <div className="flex flex-wrap justify-end gap-2">
      <Button variant="secondary" disabled={busy} onClick={onCancel}>
        {cancelLabel ?? t('common.cancel')}
      </Button>
      <Button
        type={onConfirm ? 'button' : 'submit'}
        loading={busy}
        disabled={disabled}
        onClick={onConfirm}
      >
        {children ?? t('common.save')}
      </Button>
    </div>
  );
}
