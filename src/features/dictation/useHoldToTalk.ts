import { type KeyboardEvent, type RefObject, useEffect, useEffectEvent, useState } from 'react';
import type { FieldDictation } from './useDictation.ts';

const modifiers = /^(Alt|Control|Meta|Shift)(Left|Right)$/;

/** Dictates for as long as a key is held: the right Alt key in the field, Space or Enter on the button. */
export function useHoldToTalk(
  { status, start, stop, undo }: FieldDictation,
  inputRef?: RefObject<HTMLElement | null>,
) {
  const [heldIn, setHeldIn] = useState<'field' | 'button'>();
  if (heldIn && status === 'idle') setHeldIn(undefined);

  function hold(place: 'field' | 'button'): void {
    start();
    setHeldIn(place);
  }
  const release = () => {
    if (!heldIn) return;
    setHeldIn(undefined);
    stop();
  };

  const pressed = useEffectEvent((event: globalThis.KeyboardEvent) => {
    // On many keyboards this key writes signs, such as "@".
    if (event.key === 'AltGraph') return;
    if (event.code === 'AltRight') {
      const isInField = inputRef?.current && inputRef.current === document.activeElement;
      if (isInField && !event.repeat && status === 'idle') hold('field');
    } else if (heldIn === 'field' && !modifiers.test(event.code)) {
      setHeldIn(undefined);
      undo();
    }
  });
  const released = useEffectEvent((event: globalThis.KeyboardEvent) => {
    if (event.code === 'AltRight' && heldIn === 'field') release();
  });
  const left = useEffectEvent(release);
  useEffect(() => {
    const listening = new AbortController();
    const { signal } = listening;
    window.addEventListener('keydown', (event) => pressed(event), { signal });
    window.addEventListener('keyup', (event) => released(event), { signal });
    window.addEventListener('blur', () => left(), { signal });
    document.addEventListener('visibilitychange', () => left(), { signal });
    return () => listening.abort();
  }, []);

  return {
    held: heldIn !== undefined,
    buttonKeys: {
      onKeyDown(event: KeyboardEvent) {
        if (event.key !== ' ' && event.key !== 'Enter') return;
        // The click that follows would end what the key has begun.
        event.preventDefault();
        if (event.repeat) return;
        if (status === 'idle') hold('button');
        else stop();
      },
      onKeyUp(event: KeyboardEvent) {
        if (event.key !== ' ' && event.key !== 'Enter') return;
        event.preventDefault();
        if (heldIn === 'button') release();
      },
    },
  };
}
