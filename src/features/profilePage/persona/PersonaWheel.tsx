import { type KeyboardEvent, type PointerEvent, type ReactNode, useRef, useState } from 'react';
import './wheel.css';

/** Returns the distance between an item and the current one, in the shorter direction. Negative to the left. */
function wheelPlace(item: number, current: number, count: number): number {
  const ahead = (((item - current) % count) + count) % count;
  return ahead > count / 2 ? ahead - count : ahead;
}

const wheelStep = (current: number, by: number, count: number): number =>
  (((current + by) % count) + count) % count;

/** After this number of pixels, a drag turns the wheel by one item. */
const dragStep = 48;

export interface PersonaWheelItem {
  key: string;
  src: string;
  label: string;
}

interface PersonaWheelProps {
  items: readonly PersonaWheelItem[];
  pill?: ReactNode;
  hint?: ReactNode;
  ariaLabel: string;
  /** Returns a text for screen readers that names the current item. */
  currentLabel: (label: string) => string;
}

const keySteps: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1 };

/** Shows images on a wheel. The user turns the wheel by dragging, with the arrow keys, or with a click on an image. */
export function PersonaWheel({ items, pill, hint, ariaLabel, currentLabel }: PersonaWheelProps) {
  const [current, setCurrent] = useState(0);
  const drag = useRef<{ pointer: number; x: number }>(undefined);
  const moved = useRef(false);
  const turn = (by: number) => setCurrent((at) => wheelStep(at, by, items.length));
  const { label } = items[current]!;

  function begin({ pointerId, clientX, target, currentTarget }: PointerEvent) {
    // The element that captures the pointer also gets the click, so capture it on the pressed image.
    const pressed = (target as Element).closest('button') ?? currentTarget;
    pressed.setPointerCapture(pointerId);
    drag.current = { pointer: pointerId, x: clientX };
    moved.current = false;
  }
  function move({ pointerId, clientX }: PointerEvent) {
    const grip = drag.current;
    if (grip?.pointer !== pointerId) return;
    const steps = Math.trunc((clientX - grip.x) / dragStep);
    if (steps === 0) return;
    grip.x += steps * dragStep;
    moved.current = true;
    turn(-steps);
  }
  function end({ pointerId }: PointerEvent) {
    if (drag.current?.pointer === pointerId) drag.current = undefined;
  }
  function turnByKey(event: KeyboardEvent) {
    const step = keySteps[event.key];
    if (!step) return;
    event.preventDefault();
    turn(step);
  }

  return (
    <fieldset
      className="grid min-w-0 justify-items-center gap-1 text-center"
      aria-label={ariaLabel}
    >
      {pill && <p className="vl-wheel__pill">{pill}</p>}
      <div
        className="vl-wheel__stage"
        role="toolbar"
        tabIndex={0}
        aria-label={currentLabel(label)}
        onKeyDown={turnByKey}
        onPointerDown={begin}
        onPointerMove={move}
        onPointerUp={end}
        onPointerCancel={end}
      >
        {items.map((item, at) => {
          const place = wheelPlace(at, current, items.length);
          const fromFirst = at > items.length / 2 ? at - items.length : at;
          return (
            <button
              key={item.key}
              type="button"
              tabIndex={-1}
              aria-hidden={place !== 0}
              aria-label={item.label}
              data-place={place}
              style={{ '--wheel-delay': `${Math.min(Math.abs(fromFirst), 3) * 110}ms` }}
              onClick={() => {
                if (!moved.current) turn(place);
              }}
            >
              <img src={item.src} alt="" draggable={false} />
            </button>
          );
        })}
      </div>
      <p className="font-semibold" aria-live="polite">
        {label}
      </p>
      {hint && <p className="vl-wheel__hint">{hint}</p>}
    </fieldset>
  );
}
