import { cn } from '#ui/base/cn.ts';

const tones = {
  live: 'bg-danger',
  paused: 'bg-faint',
  warning: 'bg-warn',
};

export interface RecordingDotProps {
  tone: keyof typeof tones;
  /** The recorded time in seconds. */
  elapsed: number;
}

/** Shows the state of the recording. The dot blinks while sound is being recorded. */
export const RecordingDot = ({ tone, elapsed }: RecordingDotProps) => (
  <span
    aria-hidden
    className={cn(
      'size-2 rounded-full',
      tones[tone],
      // Change the colour every second, because an animation would render sixty frames a second. Don't change the
      // opacity, because the browser would then rearrange its layers each time.
      tone === 'live' && elapsed % 2 === 1 && 'motion-safe:bg-danger/50',
    )}
  />
);
