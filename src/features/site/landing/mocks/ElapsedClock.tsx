import { useEffect, useRef, useState } from 'react';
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
    const observer = new IntersectionObserver((entries) => {
      clearInterval(timer);
      if (entries.at(-1)!.isIntersecting)
        timer = setInterval(() => setElapsed((seconds) => seconds + 1), 1000);
    });
    observer.observe(clock.current!);
    return () => {
      observer.disconnect();
      clearInterval(timer);
    };
  }, [paused]);

  return (
    <span ref={clock} className="tabular-nums">
      {formatElapsed(elapsed)}
    </span>
  );
}
