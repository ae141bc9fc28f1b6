/*
 * Derives the seconds left from a fixed end time at each tick, so late or skipped ticks cause no
 * drift.
 */
import { useEffect, useState } from 'react';

/** Counts whole seconds down to 0, also while the page sleeps. */
export function useCountdown(
  firstSeconds = 0,
): [secondsLeft: number, start: (seconds: number) => void] {
  const [end, setEnd] = useState(() => Date.now() + firstSeconds * 1000);
  const [secondsLeft, setSecondsLeft] = useState(firstSeconds);
  const running = secondsLeft > 0;

  // Depends on `running`, not on `secondsLeft`, so the interval outlives its ticks and is cleared
  // at 0.
  useEffect(() => {
    if (!running) return undefined;
    // Rounds up: with 1200 ms left it gives 2, and 0 only once the end is reached.
    const timer = setInterval(
      () => setSecondsLeft(Math.max(0, Math.ceil((end - Date.now()) / 1000))),
      250,
    );
    return () => clearInterval(timer);
  }, [end, running]);

  const start = (seconds: number) => {
    setEnd(Date.now() + seconds * 1000);
    setSecondsLeft(seconds);
  };
  return [secondsLeft, start];
}
