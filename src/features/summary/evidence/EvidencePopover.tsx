import '#base/unbuilt.ts';
import type { FunctionComponent } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { QuoteIcon } from '#ui/icons/icons.ts';
import type { EvidenceSource } from '../model/records.ts';

interface EvidencePopoverProps {
  sources: readonly EvidenceSource[];
  /** One for each source. */
  locationLabels?: readonly string[];
  onJumpSource?: (index: number, origin: HTMLElement) => void;
}

/** Shows the words that a statement rests on. */
export const EvidencePopover: FunctionComponent<EvidencePopoverProps> = ({
  sources,
  onJumpSource,
}) => {
  const { t } = useTranslation();
  if (sources.length === 0) return null;
  return (
    <IconButton
      className="vl-reach mt-1 text-faint hover:text-accent"
      aria-label={t('record.liveTranscript')}
      onClick={(event) => onJumpSource?.(0, event.currentTarget)}
    >
      <QuoteIcon size={13} />
    </IconButton>
  );
};
