/*
 * Lets the user pick a media file, confirm it in a dialog and follow its upload. `choose` checks
 * the file and stores it in `pending`, which the dialog needs to open; `startImport` passes it to
 * `onImport` and clears `pending` only if it was accepted. `isOpen` is kept apart from `pending`,
 * because the dialog may be closed while the upload goes on. In that time, the button shows the
 * percentage and reopens the dialog instead of the file chooser.
 */
import { type ChangeEvent, useEffect, useRef, useState } from 'react';
import { formatPercent } from '#i18n/formatPercent.ts';
import { useTranslation } from '#i18n/texts.ts';
import { assetFileRules } from '#models/assets/fileRules.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { UploadIcon } from '#ui/icons/icons.ts';
import { ConfirmDialog } from '#ui/sheet/ConfirmDialog.tsx';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';
import { ProgressBar } from '#ui/status/ProgressBar.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';

export interface RecordingImportButtonProps {
  disabled?: boolean;
  /** Uploads the file, and reports how much has been sent, from 0 to 1. Resolves to true if the file was accepted. */
  onImport: (file: File, onProgress: (fraction: number) => void) => Promise<boolean>;
}

export function RecordingImportButton({ disabled = false, onImport }: RecordingImportButtonProps) {
  const { t } = useTranslation();
  const showToast = useToast();
  const chooser = useRef<HTMLInputElement>(null);
  // The file that waits for confirmation, is being uploaded, or was not accepted and can be tried
  // again.
  const [pending, setPending] = useState<File>();
  const [isOpen, setOpen] = useState(false);
  // A whole number from 1 to 100, or undefined while there is no progress to show.
  const [percent, setPercent] = useState<number>();
  const { saving: importing, save } = useSaving();
  // Runs during rendering, so that the dialog closes at once when importing becomes disabled. An
  // upload under way keeps its file. The condition is false again once `pending` is cleared, so
  // this cannot loop.
  if (disabled && pending && !importing) setPending(undefined);
  // Drops the chosen file when the session is reset, which also closes the dialog. The return
  // value of `onSessionReset` serves as the cleanup of the effect.
  useEffect(() => onSessionReset(() => setPending(undefined)), []);

  function choose({ currentTarget }: ChangeEvent<HTMLInputElement>) {
    const picked = currentTarget.files![0];
    // Without this, the user could not choose the same file again.
    currentTarget.value = '';
    // The list of files can be empty, so `picked` can be undefined in spite of its type.
    if (!picked || disabled || importing) return;
    // From here on, use `file` and not `picked`: the check, the hash and the upload must all
    // concern the same object.
    const file = assetFileRules.asRecording(picked);
    const refusal = assetFileRules.check(file, { mediaImport: true });
    if (refusal) return showToast(t(refusal), 'error');
    // Starts on the hash while the user is still reading the dialog, which opens without waiting
    // for it. If the module fails to load, the import can still go ahead.
    import('#base/hashBlob.ts').then(
      ({ hashAhead }) => hashAhead(file),
      () => {},
    );
    setPending(file);
    setOpen(true);
  }

  // Uploads the file and keeps the dialog's state in step. A fraction of 0.4 shows as 40; one
  // below 0.005 rounds to 0 and becomes undefined. `percent` is cleared first, so that a second
  // attempt doesn't begin with the number of the first.
  async function startImport(file: File) {
    let isAccepted = false;
    setPercent(undefined);
    // A browser reports no progress between the start and the end of the upload, so show no percentage at 0.
    const showProgress = (fraction: number) => setPercent(Math.round(fraction * 100) || undefined);
    await save(
      async () => (isAccepted = await onImport(file, showProgress)),
      t('common.saveFailed'),
    );
    // Otherwise the file stays in `pending`. An open dialog then offers the confirmation again,
    // while a closed one stays closed until the user picks a file again.
    if (isAccepted) setPending(undefined);
  }

  return (
    <>
      <input
        ref={chooser}
        type="file"
        accept={assetFileRules.accept.media}
        hidden
        disabled={disabled || importing}
        onChange={choose}
      />
      <Button
        variant="outline"
        size="sm"
        className="rounded-full"
        disabled={disabled}
        onClick={() => (importing ? setOpen(true) : chooser.current!.click())}
      >
        {importing ? (
          <Spinner size={15} />
        ) : (
          <SkinSlot name="icon.mic" size={15} fallback={<UploadIcon size={15} />} />
        )}
        {t('ui2.shellPages.mediaImport.label')}
        {importing && percent !== undefined && (
          <span className="tabular-nums">{` ${formatPercent(percent)}`}</span>
        )}
      </Button>
      <ConfirmDialog
        open={isOpen && pending !== undefined}
        title={t('ui2.shellPages.mediaImport.label')}
        description={
          <>
            <p className="font-medium text-ink">{pending?.name}</p>
            <p>{t('ui2.shellPages.mediaImport.hint')}</p>
            {importing && pending && (
              <div className="pt-4">
                <ProgressBar label={pending.name} percent={percent} />
              </div>
            )}
          </>
        }
        confirmLabel={t('ui2.shellPages.mediaImport.confirm')}
        isUnderWay={importing}
        onConfirm={() => void startImport(pending!)}
        onCancel={() => (importing ? setOpen(false) : setPending(undefined))}
      />
    </>
  );
}
