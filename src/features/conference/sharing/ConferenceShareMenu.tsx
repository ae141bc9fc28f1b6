import type { ConferenceRecord } from '#records/conferences/conference.ts';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { ShareIcon } from '#ui/icons/icons.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { useConferenceQuery } from '../useConferenceQuery.ts';

const ConferenceShareSheet = lazyPart(
  'conference-share',
  async () => (await import('./ConferenceShareSheet.tsx')).ConferenceShareSheet,
);

export interface ConferenceShareMenuProps {
  conference: ConferenceRecord;
  disabled?: boolean;
  /** For its organizers: keeps the address of another picture, or of none, and tells whether it was kept. */
  onSavePoster?: (address: string) => Promise<boolean>;
}

/** Shares a conference as a link, a code and a poster. The address of the page tells whether it is open. */
export function ConferenceShareMenu({
  conference,
  disabled = false,
  onSavePoster,
}: ConferenceShareMenuProps) {
  const { t } = useTranslation();
  const { query, updateQuery } = useConferenceQuery();
  const { slug } = conference;
  return (
    <>
      <Button
        variant="secondary"
        size="sm"
        disabled={disabled}
        aria-haspopup="dialog"
        onClick={() => updateQuery({ share: slug })}
      >
        <ShareIcon size={15} />
        {t('conference.sharing.title')}
      </Button>
      {query.get('share') === slug && (
        <ConferenceShareSheet
          conference={conference}
          disabled={disabled}
          onSavePoster={onSavePoster}
          onClose={() => updateQuery({ share: null })}
        />
      )}
    </>
  );
}
