/*
 * Counts up from `startSeconds`, one second per tick, and shows the result through
 * `formatElapsed`. The interval exists only while `followSight` reports the clock as seen and
 * `paused` is false; a pause keeps the time reached.
 */
import { useEffect, useRef, useState } from 'react';
import { followSight } from '#ui/environment/followSight.ts';
import { formatElapsed } from './formatElapsed.ts';

interface ElapsedClockProps {
  startSeconds: number;
  paused: boolean;
}

/** Runs on while it can be seen. */
export function ElapsedClock({ startSeconds, paused }: ElapsedClockProps) {
  const clock = useRef<HTMLSpanElement>(null);
  const [elapsed, setElapsed] = useState(startSeconds);

  useEffect(() => {
    if (paused) return undefined;
    let timer: ReturnType<typeof setInterval> | undefined;
    const stopFollowing = followSight(clock.current!, (isSeen) => {
      // Clearing first leaves at most one interval, even if two reports in a row say that the
      // clock is seen.
      clearInterval(timer);
      if (isSeen) timer = setInterval(() => setElapsed((seconds) => seconds + 1), 1000);
    });
    return () => {
      stopFollowing();
      clearInterval(timer);
    };
  }, [paused]);

  return (
    <span ref={clock} className="tabular-nums">
      {formatElapsed(elapsed)}
    </span>
  );
}
