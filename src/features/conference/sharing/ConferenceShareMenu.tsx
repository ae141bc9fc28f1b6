/*
 * Shows a button that opens the sheet for sharing a conference. The button and the sheet don't
 * share component state: the button writes the conference's slug to the `share` entry of the
 * query, the sheet opens when the entry matches, and closing clears it.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { useWasTrue } from '#ui/environment/useWasTrue.ts';
import { ShareIcon } from '#ui/icons/icons.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { useConferenceQuery } from '../useConferenceQuery.ts';
import type { SharedConferenceProps } from './ConferenceShareSheet.tsx';

/**
 * Only a type is imported from this module above. A normal import of the component would load its
 * code together with the button.
 */
const ConferenceShareSheet = lazyPart(
  'conference-share',
  async () => (await import('./ConferenceShareSheet.tsx')).ConferenceShareSheet,
);

/** Lets the user share a conference as a link, a QR code or a poster. */
export function ConferenceShareMenu(props: SharedConferenceProps) {
  const { t } = useTranslation();
  const { query, updateQuery } = useConferenceQuery();
  const { slug } = props.conference;
  const isOpen = query.get('share') === slug;
  // Once opened, the sheet stays mounted and is hidden through `open`.
  const wasOpen = useWasTrue(isOpen);
  return (
    <>
      <Button
        variant="outline"
        size="sm"
        tooltip={t('conference.sharing.title')}
        disabled={props.disabled}
        aria-haspopup="dialog"
        onClick={() => updateQuery({ share: slug })}
      >
        <ShareIcon size={15} />
        {t('conference.sharing.title')}
      </Button>
      {wasOpen && (
        <ConferenceShareSheet
          {...props}
          open={isOpen}
          onClose={() => updateQuery({ share: null })}
        />
      )}
    </>
  );
}
