import { useTranslation } from '#i18n/texts.ts';
import { Spinner } from '#ui/base/Spinner.tsx';

/** Holds the place of the player. */
export function SharedRecordingStandIn() {
  const { t } = useTranslation();
  return (
    <div className="vl-card flex min-h-15 items-center gap-3 px-4 text-sm text-muted">
      <Spinner size={16} />
      {t('share.recording')}
    </div>
  );
}
