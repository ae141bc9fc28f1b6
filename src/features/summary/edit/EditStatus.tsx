/*
 * Shows the state of autosaving as a short text, with a button where the user can act on it. A
 * failed save offers a retry, and a conflict offers to load the latest version. The component
 * keeps no state and leaves both actions to its callbacks.
 */
import type { TextKey } from '#texts/keys.ts';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import type { AutosaveStatus } from './autosave.ts';
import './edit.css';

/**
 * A status without an entry here falls back to `quietText`.
 */
const texts: Partial<Record<AutosaveStatus, TextKey>> = {
  saving: 'ui2.summaryEdit.saving',
  saved: 'common.saved',
  error: 'ui2.summaryEdit.saveFailed',
  conflict: 'ui2.summaryEdit.conflict',
};

interface EditStatusProps {
  status: AutosaveStatus;
  /** Said while there is nothing to tell. */
  quietText?: TextKey;
  onRetry: () => void;
  onLoadLatest: () => void;
}

/** Tells whether what is being written is saved, and what can be done when it is not. */
export function EditStatus({ status, quietText, onRetry, onLoadLatest }: EditStatusProps) {
  const { t } = useTranslation();
  const text = texts[status] ?? quietText;
  // The element is rendered even without a text, because screen readers announce changes reliably
  // only in a live region that already exists.
  return (
    <output
      aria-live="polite"
      data-state={status}
      data-vl-export-hide=""
      className="vl-summary-edit__status"
    >
      {text && t(text)}
      {status === 'error' && (
        <>
          <span aria-hidden>·</span>
          <Button variant="link" size="sm" onClick={onRetry}>
            {t('common.retry')}
          </Button>
        </>
      )}
      {status === 'conflict' && (
        <>
          <span aria-hidden>·</span>
          <Button variant="link" size="sm" onClick={onLoadLatest}>
            {t('ui2.summaryEdit.loadLatest')}
          </Button>
        </>
      )}
    </output>
  );
}
