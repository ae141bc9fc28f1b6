import { useTranslation } from '#i18n/texts.ts';
import { RadioIcon } from '#ui/icons/icons.ts';

/** Takes the place of the picture before and after the broadcast. */
export function ConferenceViewerIdle({ ended }: { ended: boolean }) {
  const { t } = useTranslation();
  return (
    <output className="flex items-center justify-center gap-2 rounded-lg bg-surface p-4 text-sm text-muted lg:aspect-video lg:flex-col">
      <RadioIcon size={22} />
      {t(ended ? 'conference.venueEnded' : 'conference.viewer.notStarted')}
    </output>
  );
}
