import type { ReactNode } from 'react';
import { ChangedSinceNotice } from '../detail/summary/ChangedSinceNotice.tsx';
import './edit/transcriptEdit.css';

interface SourceTextFrameProps {
  children: ReactNode;
  attachments?: ReactNode;
  editing: boolean;
  /** Generates the summary again. Set if the summary is outdated. */
  onRegenerate?: () => Promise<void>;
}

/** Shows a text, with a notice if the summary is outdated, and the attachments below. */
export function SourceTextFrame({
  children,
  attachments,
  editing,
  onRegenerate,
}: SourceTextFrameProps) {
  return (
    <>
      {children}
      {onRegenerate && (
        <ChangedSinceNotice
          className="vl-u2-source-text__notice"
          disabled={editing}
          onRegenerate={onRegenerate}
        />
      )}
      {attachments && <div className="vl-u2-source-text__attachments">{attachments}</div>}
    </>
  );
}
