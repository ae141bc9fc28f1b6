import '#base/unbuilt.ts';

export interface RecordingClockProps {
  /** In seconds. */
  elapsed: number;
  tone: 'live' | 'paused' | 'warning';
  statusLabel: string;
  size?: 'sm' | 'md' | 'lg';
}

/** How long the recording is, and how it is doing. */
export const RecordingClock = (_props: RecordingClockProps): null => null;
