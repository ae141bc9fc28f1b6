/*
 * Cycles through a fixed list of invitations while `active` is set: `show` and `hide` schedule
 * each other, with 3.6 seconds of display and 5.4 seconds of pause.
 */
import { useEffect, useRef, useState } from 'react';

const nudges = ['chat', 'organize', 'revisit', 'here'] as const;
export type Nudge = (typeof nudges)[number];

const shownMs = 3600;
const pauseMs = 5400;

/** Returns the invitation to show beside the assistant's button, or undefined during the pauses between invitations. */
export function useNudge(active: boolean): Nudge | undefined {
  const [shown, setShown] = useState<Nudge>();
  // A ref outlives a restart of the effect, so the cycle continues with the following invitation.
  const next = useRef(0);
  useEffect(() => {
    if (!active) return undefined;
    let timer: ReturnType<typeof setTimeout>;
    const show = () => {
      setShown(nudges[next.current]);
      next.current = (next.current + 1) % nudges.length;
      timer = setTimeout(hide, shownMs);
    };
    const hide = () => {
      setShown(undefined);
      timer = setTimeout(show, pauseMs);
    };
    timer = setTimeout(show);
    return () => clearTimeout(timer);
  }, [active]);
  return active ? shown : undefined;
}
