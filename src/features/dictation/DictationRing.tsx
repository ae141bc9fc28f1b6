/*
 * Draws a circle around the edge of its parent and leaves the timing to CSS, without a timer or
 * state of its own. While connecting, a quarter arc spins. While recording, the dash offset runs
 * from 0 to 100 within `longest`.
 */
import type { DictationStatus } from './session.ts';

interface DictationRingProps {
  status: DictationStatus;
  /** In milliseconds. */
  longest: number;
}

/** Turns while the microphone opens, then closes as the time runs out. */
export function DictationRing({ status, longest }: DictationRingProps) {
  if (status !== 'connecting' && status !== 'recording') return null;
  const waits = status === 'connecting';
  // The key changes with the status, so React mounts a new circle and the transition begins at its
  // starting offset.
  return (
    <svg
      viewBox="0 0 36 36"
      fill="none"
      aria-hidden
      className="pointer-events-none absolute -inset-0.5 -rotate-90 text-danger"
    >
      <circle
        key={status}
        cx="18"
        cy="18"
        r="17"
        pathLength={100}
        stroke="currentColor"
        strokeWidth="1.5"
        strokeLinecap="round"
        strokeDasharray={waits ? '25 75' : 100}
        style={waits ? undefined : { transitionDuration: `${longest}ms` }}
        className={
          waits
            ? 'origin-center animate-spin'
            : 'transition-[stroke-dashoffset] ease-linear [stroke-dashoffset:100] starting:[stroke-dashoffset:0]'
        }
      />
    </svg>
  );
}
