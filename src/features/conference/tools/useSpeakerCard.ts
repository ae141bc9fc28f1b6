import { type PointerEvent, useEffect, useRef, useState } from 'react';

/** How long the pointer must rest on a speaker before the card opens. */
const restTimeMs = 200;
const leaveTimeMs = 180;

/**
 * Returns the state of a speaker's card. The card is open while the pointer is over it, and stays open after a click.
 */
export function useSpeakerCard() {
  const [openedBy, setOpenedBy] = useState<'hover' | 'press'>();
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const card = useRef<HTMLDivElement>(null);
  /** Whether the card may take the keyboard focus. False while only the pointer has opened it. */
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
    later(leaveTimeMs, () => setOpenedBy((before) => (before === 'hover' ? undefined : before)));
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
