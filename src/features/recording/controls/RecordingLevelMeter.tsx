import '#base/unbuilt.ts';

export interface RecordingLevelMeterProps {
  /** From 0 to 1, the newest last. */
  levels: number[];
  paused?: boolean;
  bars?: number;
  compact?: boolean;
  className?: string;
}

/** The sound running up to the present, which stands in the middle. */
export const RecordingLevelMeter = (_props: RecordingLevelMeterProps): null => null;
