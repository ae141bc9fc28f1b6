import { useTranslation } from '#texts/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { CaptionsIcon } from '#ui/icons/icons.ts';
import { useCaptions } from './captionState.ts';

/** Shows and hides the subtitles of a replay. */
export function ConferenceCaptionToggle() {
  const { t } = useTranslation();
  const { cues, enabled, toggle } = useCaptions();
  const hasCues = cues.length > 0;
  const label = enabled ? t('conference.captions.hide') : t('conference.captions.show');
  return (
    <IconButton
      aria-label={hasCues ? label : t('conference.captions.unavailable')}
      aria-pressed={enabled && hasCues}
      disabled={!hasCues}
      onClick={toggle}
    >
      <CaptionsIcon size={18} />
    </IconButton>
  );
}
