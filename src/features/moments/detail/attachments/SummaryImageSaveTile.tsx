import { ShareTile } from '#features/sharing/sheet/ShareTile.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { ImageIcon } from '#ui/icons/icons.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';

interface SummaryImageSaveTileProps {
  onSave: () => Promise<unknown>;
  /** Text on the tile. The default text is about the summary. */
  label?: string;
}

/** Saves the open tab of a moment as one long picture. */
export function SummaryImageSaveTile({ onSave, label }: SummaryImageSaveTileProps) {
  const { t } = useTranslation();
  const report = useErrorToast();
  const [saving, run] = useOneAtATime();
  const save = () =>
    run(async () => {
      try {
        await onSave();
      } catch (failure) {
        console.error('[summary-image] Export failed', failure);
        report(undefined, { message: t('detail.exportFailed') });
      }
    });
  return (
    <ShareTile
      icon={<ImageIcon size={20} />}
      label={saving ? t('detail.summaryImageLoading') : (label ?? t('detail.summaryImageSave'))}
      busy={saving}
      onClick={() => void save()}
    />
  );
}
