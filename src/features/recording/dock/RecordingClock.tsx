import { cn } from '#ui/base/cn.ts';
import { formatClock } from '#texts/formatClock.ts';

const tones = {
  live: 'bg-danger',
  paused: 'bg-faint',
  warning: 'bg-warn',
};

const sizes = { sm: 'text-xs', md: 'text-sm', lg: 'text-xl' };

export interface RecordingClockProps {
  /** In seconds. */
  elapsed: number;
  tone: keyof typeof tones;
  statusLabel: string;
  size?: keyof typeof sizes;
}

/** How long the recording is, and how it is doing. */
export function RecordingClock({ elapsed, tone, statusLabel, size = 'md' }: RecordingClockProps) {
  const time = formatClock(elapsed);
  return (
    <span className={cn('inline-flex shrink-0 items-center gap-2 font-medium', sizes[size])}>
      <span
        aria-hidden
        className={cn(
          'size-2 rounded-full',
          tones[tone],
          // An animation would draw the page sixty times a second, for as long as the recording lasts.
          tone === 'live' && elapsed % 2 === 1 && 'motion-safe:opacity-50',
        )}
      />
      <span className="sr-only">{statusLabel}</span>
      <span role="timer" aria-label={time} className="tabular-nums">
        {time}
      </span>
    </span>
  );
}
