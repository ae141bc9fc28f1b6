import { useEffect, useRef, useState, type PointerEvent } from 'react';

const delay = 350;
let lastHidden = -Infinity;

/** When the hint of an element shows: after a while under the mouse, at once for the keys that move the focus or after another hint. */
export function useTooltip() {
  const [anchor, setAnchor] = useState<Element>();
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  useEffect(() => {
    if (!anchor) return;
    const view = anchor.ownerDocument.defaultView!;
    const hide = () => setAnchor(undefined);
    const hideByKey = (event: KeyboardEvent) => event.key === 'Escape' && hide();
    view.addEventListener('scroll', hide, true);
    view.addEventListener('keydown', hideByKey, true);
    return () => {
      lastHidden = performance.now();
      view.removeEventListener('scroll', hide, true);
      view.removeEventListener('keydown', hideByKey, true);
    };
  }, [anchor]);

  const hide = () => {
    clearTimeout(timer.current);
    setAnchor(undefined);
  };
  const listeners = {
    onPointerEnter({ pointerType, currentTarget }: PointerEvent) {
      if (pointerType === 'touch') return;
      const wait = performance.now() - lastHidden < delay ? 0 : delay;
      clearTimeout(timer.current);
      timer.current = setTimeout(() => setAnchor(currentTarget), wait);
    },
    onPointerLeave: hide,
    onPointerDown: hide,
    // Focus that the page itself moved here, after a click or another key, asks nothing.
    onKeyUp({ key, currentTarget }: { key: string; currentTarget: Element }) {
      if (/^(Tab|Arrow)/.test(key)) setAnchor(currentTarget);
    },
    onBlur: hide,
  };
  return { anchor, listeners };
}
