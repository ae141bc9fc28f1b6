import { useState, type ReactNode } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { FloatingSheet } from './FloatingSheet.tsx';

interface ConfirmDialogProps {
  open: boolean;
  title: string;
  description?: ReactNode;
  confirmLabel?: string;
  cancelLabel?: string;
  danger?: boolean;
  /**
   * Set while the confirmed action is already running in the background. The user may close the dialog without waiting
   * for it.
   */
  isUnderWay?: boolean;
  /**
   * If this function returns a promise, the dialog can't be closed until the promise has settled. If the promise is
   * rejected, the dialog stays open.
   */
  onConfirm: () => Promise<unknown> | void;
  onCancel: () => void;
  closeOnBackdrop?: boolean;
}

export function ConfirmDialog({
  open,
  title,
  description,
  confirmLabel,
  cancelLabel,
  danger = false,
  isUnderWay = false,
  onConfirm,
  onCancel,
  closeOnBackdrop = true,
}: ConfirmDialogProps) {
  const { t } = useTranslation();
  const [running, setRunning] = useState(false);
  if (!open && running) setRunning(false);

  const confirm = async () => {
    const action = onConfirm();
    if (!action) return;
    setRunning(true);
    // The caller reports the error.
    await action.catch(() => {});
    setRunning(false);
  };

  return (
    <FloatingSheet
      open={open}
      onClose={running ? () => {} : onCancel}
      closeOnBackdrop={closeOnBackdrop && !running}
      ariaLabel={title}
      className="vl-sheet--fit vl-confirm-dialog"
    >
      <div className="flex flex-col gap-2 p-5 wrap-anywhere" data-danger={danger || undefined}>
        <h2 className="text-base font-semibold">{title}</h2>
        {description && <div className="whitespace-pre-line text-muted">{description}</div>}
        <div className="mt-3 flex flex-wrap justify-end gap-2 *:max-w-full">
          <Button
            variant="secondary"
            data-autofocus={danger || undefined}
            disabled={running}
            onClick={onCancel}
          >
            {cancelLabel ?? t(isUnderWay ? 'common.close' : 'common.cancel')}
          </Button>
          <Button
            variant={danger ? 'danger' : 'primary'}
            data-autofocus={!danger || undefined}
            loading={running || isUnderWay}
            onClick={confirm}
          >
            {confirmLabel ?? t('common.confirm')}
          </Button>
        </div>
      </div>
    </FloatingSheet>
  );
}
