import type { ReactNode } from 'react';
import { LiveColumns } from './LiveColumns.tsx';
import { useLiveSplit } from './useLiveSplit.ts';

interface LiveSessionSplitProps {
  first: ReactNode;
  second: ReactNode;
  /** Names the grip of the divider. */
  label: string;
}

/** Two panes that begin in equal size. */
export const LiveSessionSplit = (panes: LiveSessionSplitProps) => (
  <LiveColumns {...panes} split={useLiveSplit()} />
);
