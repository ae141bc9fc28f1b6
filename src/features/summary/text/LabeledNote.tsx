import type { ReactNode } from 'react';

interface LabeledNoteProps {
  label?: string;
  children: ReactNode;
}

/** A remark on the text above it. */
export const LabeledNote = ({ label, children }: LabeledNoteProps) => (
  <div className="text-muted">
    {label && <span className="font-medium text-ink">{label} </span>}
    {children}
  </div>
);
