import { useTranslation } from '#texts/texts.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { ImageIcon } from '#ui/icons/icons.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';

interface SummaryImageSaveTileProps {
  onSave: () => Promise<unknown>;
  /** Says what is saved, where it is not the summary. */
  label?: string;
}

/** Saves what is shown of a moment as one long picture. */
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
        report(undefined, undefined, { message: t('detail.exportFailed') });
      }
    });
  return (
    <button
      type="button"
      disabled={saving}
      aria-busy={saving}
      className="grid w-20 justify-items-center gap-2 text-center text-xs text-muted"
      onClick={() => void save()}
    >
      <span className="grid size-12 place-content-center rounded-full bg-accent-soft text-accent-dark">
        {saving ? <Spinner size={20} /> : <ImageIcon size={20} />}
      </span>
      {saving ? t('detail.summaryImageLoading') : (label ?? t('detail.summaryImageSave'))}
    </button>
  );
}
