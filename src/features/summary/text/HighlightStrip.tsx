import type { ReactNode } from 'react';
import './summaryText.css';

interface HighlightStripProps {
  label: string;
  children: ReactNode;
}

/** Shows a highlighted conclusion below a text. */
export const HighlightStrip = ({ label, children }: HighlightStripProps) => (
  <div className="vl-summary-highlight-strip">
    <strong>{label}</strong> {children}
  </div>
);
