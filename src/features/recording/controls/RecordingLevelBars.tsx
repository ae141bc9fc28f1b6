import '#base/unbuilt.ts';

export interface RecordingLevelBarsProps {
  /** From 0 to 1, the newest last. */
  levels: number[];
  bars?: number;
  paused?: boolean;
  className?: string;
}

/** The newest levels as a row of bars. */
export const RecordingLevelBars = (_props: RecordingLevelBarsProps): null => null;
