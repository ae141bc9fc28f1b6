/*
 * Reads the shared caption state and turns it into the label, pressed state and disabled state of
 * one button.
 */
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { CaptionsIcon } from '#ui/icons/icons.ts';
import { useCaptions } from './captionState.ts';

/** Renders the button that shows and hides the subtitles of a replay. */
export function ConferenceCaptionToggle() {
  const { t } = useTranslation();
  const { available, enabled, toggle } = useCaptions();
  const label = enabled ? t('conference.captions.hide') : t('conference.captions.show');
  // On a phone, captions can be enabled although none are available, so the pressed state needs
  // both.
  return (
    <IconButton
      aria-label={available ? label : t('conference.captions.unavailable')}
      aria-pressed={enabled && available}
      disabled={!available}
      onClick={toggle}
    >
      <CaptionsIcon size={18} />
    </IconButton>
  );
}
