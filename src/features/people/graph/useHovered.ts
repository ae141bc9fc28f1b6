import { useEffect, useRef, useState } from 'react';
import type { GraphSubject } from './graphPerson.ts';

/** So long, in milliseconds, the pointer has to stay on something, or on nothing. */
const pauses = { arrive: 40, leave: 120 };

/** What the pointer is on. Nothing changes under one that passes by, nor between two people. */
export function useHovered() {
  const [hovered, setHovered] = useState<GraphSubject>();
  const awaited = useRef<{ subject?: string; timer?: ReturnType<typeof setTimeout> }>({});
  useEffect(() => () => clearTimeout(awaited.current.timer), []);

  function hover(next?: GraphSubject, pause = next ? pauses.arrive : pauses.leave): void {
    const subject = next && JSON.stringify(next);
    if (subject === awaited.current.subject) return;
    clearTimeout(awaited.current.timer);
    awaited.current = { subject, timer: setTimeout(() => setHovered(next), pause) };
  }
  return [hovered, hover] as const;
}
