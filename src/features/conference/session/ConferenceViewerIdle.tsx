import { useTranslation } from '#i18n/texts.ts';
import { RadioIcon } from '#ui/icons/icons.ts';

/** Stands where the picture will be, or has been. */
export function ConferenceViewerIdle({ ended }: { ended: boolean }) {
  const { t } = useTranslation();
  return (
    <output className="grid aspect-video place-content-center justify-items-center gap-2 rounded-lg bg-surface p-4 text-sm text-muted">
      <RadioIcon size={22} />
      {t(ended ? 'conference.phase.ended' : 'conference.viewer.notStarted')}
    </output>
  );
}
