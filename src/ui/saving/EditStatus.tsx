/*
 * Turns the state of an autosave into a short line of text, with a button where the user can do
 * something about it. A refusal of the text itself takes precedence over the status: it replaces
 * the message, marks the line as an error and hides the buttons. When the status starts to need
 * the writer's attention, the line is scrolled into view.
 */
import { useEffect, useRef } from 'react';
import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { isTextInput } from '#ui/environment/isTextInput.ts';
import type { AutosaveStatus } from './autosave.ts';
import { unsavedReasons } from './saveOutcome.ts';
import './status.css';

/**
 * The order matters: `error` and `conflict` come after the spread, so they win over entries of the
 * same name in `unsavedReasons`. A status without an entry leads to `quietText`.
 */
const texts: Partial<Record<AutosaveStatus, TextKey>> = {
  saving: 'ui2.summaryEdit.saving',
  saved: 'common.saved',
  refused: 'ui2.summaryEdit.partlySaved',
  ...unsavedReasons,
  error: 'ui2.summaryEdit.saveFailed',
  conflict: 'ui2.summaryEdit.conflict',
};

interface EditStatusProps {
  status: AutosaveStatus;
  /** Why the text can't be saved as it is. Undefined if the text is valid. */
  refusal?: TextKey;
  /** Shown while there is no status to report. */
  quietText?: TextKey;
  conflictText?: TextKey;
  onRetry: () => void;
  /**
   * Offered after a conflict and when the status is `forbidden`, but not while there is a refusal.
   */
  onLoadLatest: () => void;
}

/** Shows whether a text has been saved, and offers actions if it hasn't. */
export function EditStatus({
  status,
  refusal,
  quietText,
  conflictText = texts.conflict,
  onRetry,
  onLoadLatest,
}: EditStatusProps) {
  const { t } = useTranslation();
  const state = refusal ? 'error' : status;
  const text = refusal ?? (status === 'conflict' ? conflictText : texts[status]) ?? quietText;
  const action = (label: TextKey, onClick: () => void) => (
    <>
      <span aria-hidden>·</span>
      <Button variant="link" size="sm" onClick={onClick}>
        {t(label)}
      </Button>
    </>
  );
  const hasOthers = status === 'conflict' || status === 'forbidden';
  const needsWriter = hasOthers || status === 'gone' || status === 'error';
  const place = useRef<HTMLOutputElement>(null);
  // Runs again only when `needsWriter` changes, so going from `error` to `conflict` doesn't scroll
  // a second time.
  useEffect(() => {
    if (!needsWriter) return;
    const written = document.activeElement;
    // The text field comes last, so that it stays in view if there isn't room for both.
    for (const seen of [place.current, isTextInput(written) && written])
      if (seen) seen.scrollIntoView({ block: 'nearest' });
  }, [needsWriter]);
  return (
    <output
      ref={place}
      aria-live="polite"
      data-state={state}
      data-vl-export-hide=""
      className="vl-u2-sedit__status"
    >
      {text && t(text)}
      {!refusal && status === 'error' && action('common.retry', onRetry)}
      {!refusal && hasOthers && action('ui2.summaryEdit.loadLatest', onLoadLatest)}
    </output>
  );
}
