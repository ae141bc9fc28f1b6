/*
 * Renders the numbered button of a citation, with the title of its source as a tooltip. It keeps
 * no state and leaves opening the source to its caller.
 */
import { Tooltip } from '#ui/base/Tooltip.tsx';
import { useTranslation } from '#texts/texts.ts';
import type { ProfileChatReference } from '../chat/records.ts';
import { referenceTitle } from './referenceTitle.ts';

interface CitationButtonProps {
  /**
   * Shown as given, so a caller that counts from zero must add one.
   */
  number: number;
  reference: ProfileChatReference;
  onOpen: () => void;
}

/** The number that stands behind a claim and leads to its source. */
export function CitationButton({ number, reference, onOpen }: CitationButtonProps) {
  const { t } = useTranslation();
  return (
    <Tooltip label={referenceTitle(reference)}>
      <button
        type="button"
        className="vl-chat-citation"
        aria-haspopup="dialog"
        aria-label={t('chat.referenceNumber', { n: number })}
        onClick={onOpen}
      >
        {number}
      </button>
    </Tooltip>
  );
}
