import { useEffect, useRef, useState } from 'react';
import type { GraphSubject } from './graphPerson.ts';

/** Delays in milliseconds before a highlight appears (`arrive`) and disappears (`leave`). */
const pauses = { arrive: 40, leave: 120 };

/**
 * Returns the person or edge under the pointer. Changes are delayed, so that the graph doesn't flicker while the
 * pointer moves across.
 */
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
