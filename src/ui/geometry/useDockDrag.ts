import {
  useEffect,
  useEffectEvent,
  useRef,
  useState,
  type PointerEvent,
  type RefObject,
} from 'react';
import { clampDock, clampDockTop, type Point } from './dockPlacement.ts';

export type DockSide = 'left' | 'right';

interface DockDragOptions {
  frameRef: RefObject<HTMLElement | null>;
  /** Returns how much space must stay free below the dock, in pixels. */
  bottomGap: () => number;
  defaultSide?: DockSide;
}

interface Drag {
  pointerId: number;
  startX: number;
  startY: number;
  offsetX: number;
  offsetY: number;
  width: number;
  height: number;
  /** The current position of the dock. Set once the pointer has moved too far for a click. */
  point?: Point;
}

const threshold = 4;
const usualHeight = 44;
const pageSize = () => ({ width: window.innerWidth, height: window.innerHeight });

/**
 * Lets the user drag a floating button, the dock, to either side of the window. The element with the handlers needs
 * `touch-action: none`, because otherwise a finger would scroll the page.
 */
export function useDockDrag({ frameRef, bottomGap, defaultSide = 'right' }: DockDragOptions) {
  const [side, setSide] = useState<DockSide>(defaultSide);
  const [top, setTop] = useState<number>();
  const [dragPoint, setDragPoint] = useState<Point>();
  const drag = useRef<Drag>(undefined);
  const suppressesClick = useRef(false);

  const keepInside = useEffectEvent(() =>
    setTop((stored) => {
      if (stored === undefined) return stored;
      const height = frameRef.current?.offsetHeight || usualHeight;
      return clampDockTop(stored, height, pageSize(), bottomGap());
    }),
  );
  const gap = bottomGap();
  useEffect(() => keepInside(), [gap]);
  useEffect(() => {
    const pageChanged = () => keepInside();
    window.addEventListener('resize', pageChanged);
    // The dock must not cover the chat composer, whose height is stored in the root element's style. So watch this
    // style.
    const rootStyle = new MutationObserver(pageChanged);
    rootStyle.observe(document.documentElement, { attributeFilter: ['style'] });
    return () => {
      window.removeEventListener('resize', pageChanged);
      rootStyle.disconnect();
    };
  }, []);

  function onPointerDown({ button, pointerId, clientX, clientY, currentTarget }: PointerEvent) {
    if (button !== 0) return;
    const dock = (frameRef.current ?? currentTarget).getBoundingClientRect();
    drag.current = {
      pointerId,
      startX: clientX,
      startY: clientY,
      offsetX: clientX - dock.left,
      offsetY: clientY - dock.top,
      width: dock.width,
      height: dock.height,
    };
  }

  function onPointerMove({ pointerId, clientX, clientY, currentTarget }: PointerEvent) {
    const current = drag.current;
    if (current?.pointerId !== pointerId) return;
    if (!current.point) {
      if (Math.hypot(clientX - current.startX, clientY - current.startY) < threshold) return;
      currentTarget.setPointerCapture(pointerId);
    }
    const draggedTo = { left: clientX - current.offsetX, top: clientY - current.offsetY };
    current.point = clampDock(draggedTo, current, pageSize(), bottomGap());
    setDragPoint(current.point);
  }

  function onPointerEnd({ pointerId }: PointerEvent) {
    const current = drag.current;
    if (current?.pointerId !== pointerId) return;
    if (current.point) {
      // If the system cancels the drag, the event has no position. So use the last known position.
      const pointerX = current.point.left + current.offsetX;
      setSide(pointerX < window.innerWidth / 2 ? 'left' : 'right');
      setTop(current.point.top);
      suppressesClick.current = true;
      setTimeout(() => (suppressesClick.current = false));
    }
    drag.current = undefined;
    setDragPoint(undefined);
  }

  return {
    side,
    /** Undefined until the user has dragged the dock. */
    top,
    dragPoint,
    dragging: dragPoint !== undefined,
    /** Whether the click event only comes from the end of a drag. */
    isClickSuppressed: () => suppressesClick.current,
    handlers: {
      onPointerDown,
      onPointerMove,
      onPointerUp: onPointerEnd,
      onPointerCancel: onPointerEnd,
    },
  };
}
