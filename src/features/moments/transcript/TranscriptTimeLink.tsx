/*
 * Turns a start in milliseconds into a clock time that can be pressed if there is an `onSeek` to
 * call.
 */
import { formatClock } from '#texts/formatClock.ts';
import { cn } from '#ui/base/cn.ts';

interface TranscriptTimeLinkProps {
  /** In milliseconds. */
  start: number;
  onSeek?: (time: number) => void;
  className?: string;
}

/** When something was said. A press plays it. */
export function TranscriptTimeLink({ start, onSeek, className }: TranscriptTimeLinkProps) {
  // The text, `dateTime` and `onSeek` share this value, so -200 shows and plays from 0.
  const offset = Math.max(0, start);
  const look = cn('vl-transcript-time', className);
  const time = (
    <time data-transcript-time="" dateTime={`PT${offset / 1000}S`}>
      {formatClock(offset / 1000)}
    </time>
  );
  if (!onSeek) return <span className={look}>{time}</span>;
  return (
    <button type="button" className={cn(look, 'vl-reach')} onClick={() => onSeek(offset)}>
      {time}
    </button>
  );
}
