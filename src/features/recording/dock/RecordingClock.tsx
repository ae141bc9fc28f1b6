/*
 * Formats the elapsed time and shows it beside the dot for the state. Screen readers skip the dot,
 * so `statusLabel` puts the state into words for them. The digits are tabular, so that the clock
 * keeps its width while it counts.
 */
import { formatClock } from '#i18n/formatClock.ts';
import { cn } from '#ui/base/cn.ts';
import { RecordingDot, type RecordingDotProps } from './RecordingDot.tsx';

const sizes = { sm: 'text-xs', md: 'text-sm', lg: 'text-xl' };

export interface RecordingClockProps extends RecordingDotProps {
  statusLabel: string;
  size?: keyof typeof sizes;
}

/** Shows how long the recording is, and its state. */
export function RecordingClock({ elapsed, tone, statusLabel, size = 'md' }: RecordingClockProps) {
  const time = formatClock(elapsed);
  return (
    <span className={cn('inline-flex shrink-0 items-center gap-2 font-medium', sizes[size])}>
      <RecordingDot tone={tone} elapsed={elapsed} />
      <span className="sr-only">{statusLabel}</span>
      <span role="timer" aria-label={time} className="tabular-nums">
        {time}
      </span>
    </span>
  );
}
