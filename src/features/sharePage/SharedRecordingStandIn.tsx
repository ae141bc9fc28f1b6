/*
 * Fills the place of the player with a spinner and a short text until the recording can be shown.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Spinner } from '#ui/base/Spinner.tsx';

/** Shows a placeholder while the player loads. */
export function SharedRecordingStandIn() {
  const { t } = useTranslation();
  return (
    <div className="vl-card flex min-h-15 items-center gap-3 px-4 text-sm text-muted">
      <Spinner size={16} />
      {t('share.recording')}
    </div>
  );
}
