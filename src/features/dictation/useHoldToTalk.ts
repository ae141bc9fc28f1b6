import { type KeyboardEvent, type RefObject, useEffect, useEffectEvent, useState } from 'react';
import type { FieldDictation } from './useDictation.ts';

const modifiers = /^(Alt|Control|Meta|Shift)(Left|Right)$/;

/** How long the right Alt key must be held. A shorter press may belong to a character such as "@". */
const longPressMs = 500;

/** Dictates while the user holds a key: the right Alt key in the field, or Space or Enter on the button. */
export function useHoldToTalk(
  { status, start, stop, undo }: FieldDictation,
  inputRef?: RefObject<HTMLElement | null>,
) {
  const [heldIn, setHeldIn] = useState<'field' | 'button'>();
  if (heldIn && status === 'idle') setHeldIn(undefined);
  /** Whether the right Alt key is held in the field, without any other key. */
  const [isAltAlone, setAltAlone] = useState(false);
  const isInField = () => inputRef?.current && inputRef.current === document.activeElement;

  function hold(input: 'field' | 'button'): void {
    start();
    setHeldIn(input);
  }
  const release = () => {
    setAltAlone(false);
    if (!heldIn) return;
    setHeldIn(undefined);
    stop();
  };

  const heldLong = useEffectEvent(() => {
    if (isInField() && status === 'idle') hold('field');
  });
  useEffect(() => {
    if (!isAltAlone) return undefined;
    const timer = setTimeout(() => heldLong(), longPressMs);
    return () => clearTimeout(timer);
  }, [isAltAlone]);

  const pressed = useEffectEvent((event: globalThis.KeyboardEvent) => {
    const { code, key, repeat, ctrlKey, metaKey, shiftKey } = event;
    if (repeat && code === 'AltRight') return;
    // On keyboards where this key is called `AltGraph`, it only types special characters.
    const isAlt = code === 'AltRight' && key !== 'AltGraph';
    setAltAlone(Boolean(isAlt && !ctrlKey && !metaKey && !shiftKey && isInField()));
    // The user holds the right Alt key to type a character or a shortcut, so cancel the dictation.
    if (heldIn === 'field' && !modifiers.test(code)) {
      setHeldIn(undefined);
      undo();
    }
  });
  const released = useEffectEvent((event: globalThis.KeyboardEvent) => {
    if (event.code === 'AltRight' && heldIn !== 'button') release();
  });
  const releaseOnLeave = useEffectEvent(release);
  useEffect(() => {
    const listening = new AbortController();
    const { signal } = listening;
    window.addEventListener('keydown', (event) => pressed(event), { signal });
    window.addEventListener('keyup', (event) => released(event), { signal });
    window.addEventListener('blur', () => releaseOnLeave(), { signal });
    document.addEventListener('visibilitychange', () => releaseOnLeave(), { signal });
    return () => listening.abort();
  }, []);

  return {
    held: heldIn !== undefined,
    buttonKeys: {
      onKeyDown(event: KeyboardEvent) {
        if (event.key !== ' ' && event.key !== 'Enter') return;
        // Keep the browser from firing `click`, which would stop the dictation.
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
