import '#base/unbuilt.ts';
import type { ReactNode } from 'react';

export interface RecordingStatusBarProps {
  /** Where it stands, for example "dock". */
  variant: string;
  label: string;
  clock: ReactNode;
  meta: ReactNode;
  meter?: ReactNode;
  actions?: ReactNode;
}

/** One line about the running recording. */
export const RecordingStatusBar = (_props: RecordingStatusBarProps): null => null;
