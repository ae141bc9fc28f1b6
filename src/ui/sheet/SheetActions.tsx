import type { ReactNode } from 'react';
import { Button } from '#ui/base/Button.tsx';
import { useTranslation } from '#i18n/texts.ts';

interface SheetActionsProps {
  busy: boolean;
  /** What the sheet is for cannot be done yet. */
  disabled?: boolean;
  cancelLabel?: string;
  onCancel: () => void;
  /** Absent in a form, which is submitted. */
  onConfirm?: () => void;
  /** Names what the sheet is for, unless it is to save. */
  children?: ReactNode;
}

/** The foot of a sheet: the way out, and beside it what the sheet is for. */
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
