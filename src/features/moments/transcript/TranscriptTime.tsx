/*
 * Formats a segment's start as a clock time, as a button if `onSeek` is given and as plain text
 * otherwise.
 */
import { formatClock } from '#i18n/formatClock.ts';
import { cn } from '#ui/base/cn.ts';

interface TranscriptTimeProps {
  startMs: number;
  onSeek?: (timeMs: number) => void;
  className?: string;
}

/** Shows when a segment was spoken. A click plays the recording from there. */
export function TranscriptTime({ startMs, onSeek, className }: TranscriptTimeProps) {
  // A negative start counts as 0 for display and seeking alike. 90,500 ms gives the `dateTime`
  // value `PT90.5S`.
  const offsetMs = Math.max(0, startMs);
  const look = cn('vl-transcript-time', className);
  const time = (
    <time data-transcript-time="" dateTime={`PT${offsetMs / 1000}S`}>
      {formatClock(offsetMs / 1000)}
    </time>
  );
  if (!onSeek) return <span className={look}>{time}</span>;
  return (
    <button type="button" className={cn(look, 'vl-reach')} onClick={() => onSeek(offsetMs)}>
      {time}
    </button>
  );
}
