import { type PointerEvent, useEffect, useRef, useState } from 'react';

/** How long a pointer rests before it opens the card, and may be away before it closes it. */
const restTimeMs = 200;
const leaveTime = 180;

/** A card that shows while the pointer is over it, and stays once it has been pressed open. */
export function useSpeakerCard() {
  const [openedBy, setOpenedBy] = useState<'hover' | 'press'>();
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const card = useRef<HTMLDivElement>(null);
  /** Whoever only looked on keeps the keyboard where it is. */
  const movesFocus = useRef(false);
  useEffect(() => () => clearTimeout(timer.current), []);

  function later(delay: number, step: () => void): void {
    clearTimeout(timer.current);
    timer.current = setTimeout(step, delay);
  }
  const enter = ({ pointerType }: PointerEvent) => {
    if (pointerType === 'touch') return;
    later(restTimeMs, () => setOpenedBy((before) => before ?? 'hover'));
  };
  const leave = ({ pointerType }: PointerEvent) => {
    if (pointerType === 'touch') return;
    later(leaveTime, () => setOpenedBy((before) => (before === 'hover' ? undefined : before)));
  };

  function close(): void {
    clearTimeout(timer.current);
    setOpenedBy(undefined);
  }
  function press(): void {
    if (openedBy === 'press') return close();
    clearTimeout(timer.current);
    movesFocus.current = true;
    setOpenedBy('press');
    card.current?.focus();
  }
  const keepFocus = (event: Event) => {
    if (!movesFocus.current) event.preventDefault();
  };

  return {
    open: openedBy !== undefined,
    press,
    close,
    trigger: { onPointerEnter: enter, onPointerLeave: leave },
    card: {
      ref: card,
      onPointerEnter: () => clearTimeout(timer.current),
      onPointerLeave: leave,
      onOpenAutoFocus: keepFocus,
      onCloseAutoFocus(event: Event) {
        keepFocus(event);
        movesFocus.current = false;
      },
    },
  };
}
