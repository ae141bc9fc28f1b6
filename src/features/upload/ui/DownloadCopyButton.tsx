import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { DownloadIcon } from '#ui/icons/icons.ts';
import { useSaving } from '#ui/toast/useSaving.ts';

interface DownloadCopyButtonProps {
  disabled?: boolean;
  /** Rejects with a message for the user. */
  onDownload: () => Promise<void>;
}

/** Lets the user save a recording as a file, whether or not its upload succeeds. */
export function DownloadCopyButton({ disabled = false, onDownload }: DownloadCopyButtonProps) {
  const { t } = useTranslation();
  const { saving, save } = useSaving();
  return (
    <Button
      variant="ghost"
      size="icon-sm"
      aria-label={t('recordingRecovery.download')}
      tooltip
      disabled={disabled}
      loading={saving}
      onClick={() => void save(onDownload)}
    >
      <DownloadIcon size={15} />
    </Button>
  );
}
