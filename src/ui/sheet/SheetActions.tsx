import type { ReactNode } from 'react';
import { Button } from '#ui/base/Button.tsx';
import { useTranslation } from '#texts/texts.ts';

interface SheetActionsProps {
  busy: boolean;
  cancelLabel?: string;
  onCancel: () => void;
  children: ReactNode;
}

/** The foot of a sheet: the way out, and beside it what the sheet is for. */
export function SheetActions({ busy, cancelLabel, onCancel, children }: SheetActionsProps) {
  const { t } = useTranslation();
  return (
    <div className="flex flex-wrap justify-end gap-2">
      <Button variant="secondary" disabled={busy} onClick={onCancel}>
        {cancelLabel ?? t('common.cancel')}
      </Button>
      {children}
    </div>
  );
}
