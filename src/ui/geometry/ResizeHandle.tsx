import { useEffect, useRef, useState, type KeyboardEvent, type PointerEvent } from 'react';

interface ResizeHandleProps {
  /** The side of the panel on which the handle is. */
  edge: 'start' | 'end';
  width: number;
  min: number;
  max: number;
  label: string;
  /** How far an arrow key moves the handle, in pixels. */
  keyStep?: number;
  /** Called with the wanted width, which may lie outside `min` and `max`. The caller has to limit the width. */
  onResize: (width: number) => void;
  onReset: () => void;
}

/** A handle with which the user resizes a panel by pointer or keyboard. */
export function ResizeHandle({
  edge,
  width,
  min,
  max,
  label,
  keyStep = 16,
  onResize,
  onReset,
}: ResizeHandleProps) {
  const direction = edge === 'end' ? 1 : -1;
  const drag = useRef({ pointerId: 0, startX: 0, startWidth: 0 });
  const [dragging, setDragging] = useState(false);

  useEffect(() => {
    if (!dragging) return undefined;
    const { style } = document.body;
    const { cursor, userSelect } = style;
    const stop = () => setDragging(false);
    Object.assign(style, { cursor: 'col-resize', userSelect: 'none' });
    window.addEventListener('blur', stop);
    return () => {
      Object.assign(style, { cursor, userSelect });
      window.removeEventListener('blur', stop);
    };
  }, [dragging]);

  function startDrag(event: PointerEvent) {
    if (event.button !== 0 || !event.isPrimary) return;
    event.preventDefault();
    event.currentTarget.setPointerCapture(event.pointerId);
    drag.current = { pointerId: event.pointerId, startX: event.clientX, startWidth: width };
    setDragging(true);
  }

  function move({ pointerId, clientX }: PointerEvent) {
    const { pointerId: dragged, startX, startWidth } = drag.current;
    if (dragging && pointerId === dragged) onResize(startWidth + direction * (clientX - startX));
  }

  function endDrag({ pointerId }: PointerEvent) {
    if (pointerId === drag.current.pointerId) setDragging(false);
  }

  function resizeByKey(event: KeyboardEvent) {
    const newWidth = {
      ArrowLeft: width - keyStep * direction,
      ArrowRight: width + keyStep * direction,
      Home: min,
      End: max,
    }[event.key];
    if (newWidth === undefined) return;
    event.preventDefault();
    onResize(newWidth);
  }

  return (
    <div
      // A separator that can be moved is a control, so the rules below don't apply.
      role="separator"
      tabIndex={0}
      aria-orientation="vertical"
      aria-label={label}
      aria-valuemin={min}
      aria-valuemax={max}
      aria-valuenow={width}
      className="vl-u2-resize"
      data-edge={edge}
      data-dragging={dragging || undefined}
      onPointerDown={startDrag}
      onPointerMove={move}
      onPointerUp={endDrag}
      onPointerCancel={endDrag}
      onLostPointerCapture={endDrag}
      onKeyDown={resizeByKey}
      onDoubleClick={onReset}
    />
  );
}
