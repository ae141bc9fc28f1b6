import { useEffect, useState } from 'react';

/** Counts down to 0 in whole seconds. Stays exact even if timers are delayed or the system time changes. */
export function useCountdown(
  firstSeconds = 0,
): [secondsLeft: number, start: (seconds: number) => void] {
  const [end, setEnd] = useState(() => performance.now() + firstSeconds * 1000);
  const [secondsLeft, setSecondsLeft] = useState(firstSeconds);
  const running = secondsLeft > 0;

  useEffect(() => {
    if (!running) return undefined;
    const timer = setInterval(
      () => setSecondsLeft(Math.max(0, Math.ceil((end - performance.now()) / 1000))),
      250,
    );
    return () => clearInterval(timer);
  }, [end, running]);

  const start = (seconds: number) => {
    setEnd(performance.now() + seconds * 1000);
    setSecondsLeft(seconds);
  };
  return [secondsLeft, start];
}
