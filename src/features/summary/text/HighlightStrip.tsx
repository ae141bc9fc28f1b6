import type { ReactNode } from 'react';
import './summaryText.css';

interface HighlightStripProps {
  label: string;
  children: ReactNode;
}

/** What remains of all that stands above it. */
export const HighlightStrip = ({ label, children }: HighlightStripProps) => (
  <div className="vl-summary-highlight-strip">
    <strong>{label}</strong> {children}
  </div>
);
