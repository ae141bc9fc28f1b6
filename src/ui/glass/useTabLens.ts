/*
 * Turns pointer events on a tab bar into the movement of its lens and the choice of a tab. A press
 * measures the bar and stores a `Drag`, moves update `position`, and the release clears the `Drag`
 * before it reports the tab. Motion values carry each frame straight to the element's style,
 * without a React render; only a change of `nearest` renders. `highlight` follows `position`,
 * except that with reduced motion the pointer moves `highlight` alone.
 */
import { animate, useMotionValue } from 'motion/react';
import {
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
  type PointerEvent,
} from 'react';
import { pressSpring, settleSpring } from './constants.ts';
import { litShare, pressedWidth, pressScale, slotAt } from './tabBarRules.ts';
import { useVelocityStretch } from './velocityStretch.ts';

/**
 * A movement of exactly 4 pixels still counts as a click.
 */
const dragThresholdPx = 4;
const usualReach = 0.3;

/**
 * Exists only from press to release. The sizes are measured once, at the press.
 */
interface Drag {
  bar: DOMRect;
  tabs: HTMLElement[];
  startX: number;
  moved: boolean;
  /**
   * Half the content's width as a share of the tab's: 60 pixels in a tab of 100 give 0.3.
   */
  reaches: number[];
}

/** Moves the lens of a tab bar to the selected tab, and with the pointer while the user drags the lens. */
export function useTabLens({
  selected,
  tabs,
  animated,
  onChoose,
}: {
  selected: number;
  tabs: number;
  animated: boolean;
  onChoose: (index: number) => void;
}) {
  const selection = useRef<HTMLSpanElement>(null);
  const drag = useRef<Drag>(undefined);
  const hasReleaseChosen = useRef(false);
  const pressedHeight = useRef(1.24);
  const [nearest, setNearest] = useState<number>();

  /**
   * The positions of the lens and of the coloured tab, measured in tabs. They differ only with reduced motion, when the
   * lens doesn't follow the pointer.
   */
  const position = useMotionValue(selected);
  const highlight = useMotionValue(selected);
  // 0 is released and 1 is pressed. The spring can overshoot both.
  const press = useMotionValue(0);
  const stretch = useVelocityStretch(position, () => animated && drag.current !== undefined);

  // The percentage refers to the lens's own width, which is one tab. A stretch of 0.1 makes the
  // lens 1.1 times as long and 0.96 times as high.
  const draw = useEffectEvent(() => {
    const along = 1 + stretch.get();
    const across = 1 - 0.4 * stretch.get();
    const scaleX = (1 + press.get() * (pressedWidth - 1)) * along;
    const scaleY = (1 + press.get() * (pressedHeight.current - 1)) * across;
    const scale = animated ? ` scale(${scaleX}, ${scaleY})` : '';
    selection.current!.style.transform = `translateX(${position.get() * 100}%)${scale}`;
  });

  // With `highlight` at 0.4, a reach of 0.3 and an animated lens, tab 0 is fully lit, and tab 1
  // gets the root of (0.54 + 0.3 - 0.6) / 0.3, about 0.89.
  function colorTabs() {
    if (!drag.current) return;
    setNearest(Math.round(highlight.get()));
    drag.current.tabs.forEach((tab, index) => {
      const distance = Math.abs(highlight.get() - index);
      const lensWidth = animated ? pressedWidth : 1;
      const lit = litShare(distance, drag.current!.reaches[index]!, lensWidth / 2);
      tab.style.setProperty('--vl-liquid-lit', String(lit));
    });
  }
  const onHighlightMove = useEffectEvent(colorTabs);

  // Draws before the first paint, so that the lens doesn't appear at the first tab and then jump.
  useLayoutEffect(() => {
    draw();
    const stops = [
      ...[position, press, stretch].map((value) => value.on('change', () => draw())),
      position.on('change', (place) => highlight.set(place)),
      highlight.on('change', () => onHighlightMove()),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  }, [position, press, stretch, highlight]);

  const settleAt = useEffectEvent((index: number) => {
    if (animated) animate(position, index, settleSpring);
    else position.jump(index);
  });
  useEffect(() => {
    // During a drag, the pointer decides where the lens is.
    if (!drag.current) settleAt(selected);
  }, [selected]);

  function moveLensTo(pointerX: number) {
    const slot = slotAt(pointerX, drag.current!.bar, tabs);
    if (!animated) {
      highlight.set(slot);
    } else if (drag.current!.moved) {
      // Otherwise, the spring started by the press would keep overwriting the position.
      position.stop();
      position.set(slot);
    } else {
      animate(position, slot, pressSpring);
    }
  }

  // Without `chosen`, the lens returns to the selected tab. Losing the capture after a normal
  // release calls this again, and the cleared `drag` makes that call do nothing.
  function release(chosen?: number) {
    if (!drag.current) return;
    drag.current = undefined;
    hasReleaseChosen.current = true;
    setNearest(undefined);
    if (animated) {
      animate(position, chosen ?? selected, settleSpring);
      animate(press, 0, settleSpring);
    }
    if (chosen !== undefined) onChoose(chosen);
  }

  return {
    selection,
    /** The tab under the lens while the user drags. */
    nearest,
    pressed: nearest !== undefined,
    /** Whether the click belongs to a press that has already selected a tab. */
    isAfterRelease(click: { detail: number }) {
      // A click by keyboard has a `detail` of 0, so it still selects even if the flag is left over
      // from an earlier drag.
      const chose = hasReleaseChosen.current && click.detail !== 0;
      hasReleaseChosen.current = false;
      return chose;
    },
    drag: {
      onPointerDown(event: PointerEvent<HTMLElement>) {
        const onTab = (event.target as Element).closest('button');
        if (!onTab || !event.isPrimary || event.button !== 0) return;
        const bar = event.currentTarget.getBoundingClientRect();
        const buttons = [...event.currentTarget.querySelectorAll('button')];
        drag.current = {
          bar,
          tabs: buttons,
          startX: event.clientX,
          moved: false,
          reaches: buttons.map((tab) => contentWidth(tab) / tab.offsetWidth / 2 || usualReach),
        };
        if (animated) {
          // Must be set before `press` moves, because `draw` reads it in each frame.
          pressedHeight.current = pressScale(bar.height);
          highlight.set(position.get());
          animate(press, 1, pressSpring);
        }
        moveLensTo(event.clientX);
        // Needed even if `highlight` hasn't changed, as when the selected tab is pressed, because
        // this sets `nearest` and so `pressed`.
        colorTabs();
        // Keeps the moves and the release coming when the pointer leaves the bar.
        event.currentTarget.setPointerCapture(event.pointerId);
      },
      onPointerMove(event: PointerEvent<HTMLElement>) {
        if (!drag.current) return;
        drag.current.moved ||= Math.abs(event.clientX - drag.current.startX) > dragThresholdPx;
        if (drag.current.moved) moveLensTo(event.clientX);
      },
      onPointerUp(event: PointerEvent<HTMLElement>) {
        // Uses the place of the pointer, since the lens may still be on its way.
        if (drag.current) release(Math.round(slotAt(event.clientX, drag.current.bar, tabs)));
      },
      onPointerCancel: () => release(),
      onLostPointerCapture: () => release(),
    },
  };
}

function contentWidth(tab: HTMLElement) {
  // A range measures the content alone, while the button's own box would include its padding.
  const content = document.createRange();
  content.selectNodeContents(tab);
  return content.getBoundingClientRect().width;
}
