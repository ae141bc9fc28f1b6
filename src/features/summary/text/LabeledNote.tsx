import type { ReactNode } from 'react';

interface LabeledNoteProps {
  label?: string;
  children: ReactNode;
}

/** A remark on the text above it. */
export const LabeledNote = ({ label, children }: LabeledNoteProps) => (
  <div className="flow-root text-muted">
    {/* The text begins beside it even when it is a block of its own, as a field to edit it is. */}
    {label && <span className="float-left mr-1 font-medium text-ink">{label} </span>}
    {children}
  </div>
);
