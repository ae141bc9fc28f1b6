import { useEffectEvent, useLayoutEffect } from 'react';
import { expectWindow } from './comingWindows.ts';

interface ComingWindowProps {
  open?: boolean;
  onClose: () => void;
  /** Why it will not come for now. */
  failure?: unknown;
}

/** Stands for a window or a menu until its code has loaded: it counts as open, and what is typed meanwhile goes into it. */
export function ComingWindow({ open = true, onClose, failure }: ComingWindowProps): null {
  const isComing = open && failure === undefined;
  const close = useEffectEvent(onClose);
  useLayoutEffect(() => (isComing ? expectWindow(() => close()) : undefined), [isComing]);
  return null;
}
