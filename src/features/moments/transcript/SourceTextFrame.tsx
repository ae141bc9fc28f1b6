import type { ReactNode } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import './edit/transcriptEdit.css';

interface SourceTextFrameProps {
  children: ReactNode;
  attachments?: ReactNode;
  editing: boolean;
  /** The summary does not know what was changed here. */
  onRegenerate?: () => void;
}

/** A text that can be edited, with the way to a summary of what it says now. */
export function SourceTextFrame({
  children,
  attachments,
  editing,
  onRegenerate,
}: SourceTextFrameProps) {
  const { t } = useTranslation();
  return (
    <>
      {children}
      {onRegenerate && (
        <div className="vl-u2-source-text__notice" data-vl-export-hide="">
          <output>{t('detail.transcriptSavedHint')}</output>
          <Button variant="secondary" size="sm" disabled={editing} onClick={onRegenerate}>
            {t('detail.regenerateSummary')}
          </Button>
        </div>
      )}
      {attachments && <div className="vl-u2-source-text__attachments">{attachments}</div>}
    </>
  );
}
