import type { ReactNode } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';

interface SheetActionsProps {
  busy: boolean;
  /** Disables the main button, for example while the input is incomplete. */
  disabled?: boolean;
  cancelLabel?: string;
  onCancel: () => void;
  /** Called when the user presses the main button. Without `onConfirm`, the button submits the form around it. */
  onConfirm?: () => void;
  /** Keeps the buttons visible while a long form scrolls. */
  sticky?: boolean;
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
  sticky = false,
  children,
}: SheetActionsProps) {
  const { t } = useTranslation();
  return (
    <div className={cn('flex flex-wrap justify-end gap-2', sticky && 'vl-sheet-foot')}>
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
