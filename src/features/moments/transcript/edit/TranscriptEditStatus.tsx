import type { AutosaveStatus } from '#features/summary/edit/autosave.ts';
import type { TextKey } from '#texts/keys.ts';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import './transcriptEdit.css';

const texts: Record<AutosaveStatus, TextKey> = {
  idle: 'ui2.summaryEdit.autosave',
  pending: 'ui2.summaryEdit.autosave',
  saving: 'ui2.summaryEdit.saving',
  saved: 'common.saved',
  error: 'ui2.summaryEdit.saveFailed',
  conflict: 'ui2.sourceEdit.conflict',
};

interface TranscriptEditStatusProps {
  status: AutosaveStatus;
  /** There is no text, and so nothing can be saved. */
  blank: boolean;
  onRetry: () => void;
  onLoadLatest: () => void;
}

/** Tells whether what is written into a transcript is saved, and what can be done when it is not. */
export function TranscriptEditStatus({
  status,
  blank,
  onRetry,
  onLoadLatest,
}: TranscriptEditStatusProps) {
  const { t } = useTranslation();
  const action = (text: TextKey, onClick: () => void) => (
    <>
      <span aria-hidden>·</span>
      <Button variant="link" size="sm" onClick={onClick}>
        {t(text)}
      </Button>
    </>
  );
  return (
    <output
      aria-live="polite"
      data-state={blank ? 'error' : status}
      data-vl-export-hide=""
      className="vl-u2-sedit__status"
    >
      {t(blank ? 'ui2.sourceEdit.empty' : texts[status])}
      {!blank && status === 'error' && action('common.retry', onRetry)}
      {!blank && status === 'conflict' && action('ui2.summaryEdit.loadLatest', onLoadLatest)}
    </output>
  );
}
