import type { ReactNode } from 'react';
import { ChangedSinceNotice } from '../detail/summary/ChangedSinceNotice.tsx';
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
