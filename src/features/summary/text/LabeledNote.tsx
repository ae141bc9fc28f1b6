import type { ReactNode } from 'react';

interface LabeledNoteProps {
  label?: string;
  children: ReactNode;
}

/** Shows a note on the text above, with a label such as "Reason". */
export const LabeledNote = ({ label, children }: LabeledNoteProps) => (
  <div className="flow-root text-muted">
    {/* The label floats, so that even an editor begins beside the label. */}
    {label && <span className="float-left mr-1 font-medium text-ink">{label} </span>}
    {children}
  </div>
);
