/*
 * Renders a small inline label whose tone reaches the stylesheet through `data-tone`; without a
 * tone it is "muted".
 */
import type { ReactNode } from 'react';
import './summaryText.css';

export type ChipTone = 'muted' | 'brand' | 'warn' | 'danger' | 'blue';

interface ToneChipProps {
  tone?: ChipTone;
  children: ReactNode;
}

export const ToneChip = ({ tone = 'muted', children }: ToneChipProps) => (
  <span className="vl-summary-chip" data-tone={tone}>
    {children}
  </span>
);
