import { formatClock } from '#i18n/formatClock.ts';
import { cn } from '#ui/base/cn.ts';

interface TranscriptTimeProps {
  /** Start of the segment in milliseconds. */
  start: number;
  onSeek?: (time: number) => void;
  className?: string;
}

/** Shows when a segment was spoken. A click plays the recording from there. */
export function TranscriptTime({ start, onSeek, className }: TranscriptTimeProps) {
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
