import { useEffect, useRef, useState } from 'react';
import { useReducedMotion } from '#ui/environment/reducedMotion.ts';
import { formatElapsed } from './formatElapsed.ts';

/** Runs on while it can be seen. */
export function ElapsedClock({ startSeconds }: { startSeconds: number }) {
  const clock = useRef<HTMLSpanElement>(null);
  const [elapsed, setElapsed] = useState(startSeconds);
  const still = useReducedMotion();

  useEffect(() => {
    if (still) return undefined;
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
  }, [still]);

  return (
    <span ref={clock} className="tabular-nums">
      {formatElapsed(elapsed)}
    </span>
  );
}
