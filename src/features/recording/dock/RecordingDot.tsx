import { cn } from '#ui/base/cn.ts';

const tones = {
  live: 'bg-danger',
  paused: 'bg-faint',
  warning: 'bg-warn',
};

export interface RecordingDotProps {
  tone: keyof typeof tones;
  /** In seconds. */
  elapsed: number;
}

/** How the recording is doing. Blinks while it hears. */
export const RecordingDot = ({ tone, elapsed }: RecordingDotProps) => (
  <span
    aria-hidden
    className={cn(
      'size-2 rounded-full',
      tones[tone],
      // An animation would draw the page sixty times a second, for as long as the recording lasts. Another opacity would
      // have its layers arranged anew each time.
      tone === 'live' && elapsed % 2 === 1 && 'motion-safe:bg-danger/50',
    )}
  />
);
