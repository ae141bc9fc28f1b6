import { type KeyboardEvent, type RefObject, useEffect, useEffectEvent, useState } from 'react';
import type { FieldDictation } from './useDictation.ts';

/** Calls the function when the user leaves the page, because the page then misses the release of a held key. */
function useOnLeave(onLeave: () => void): void {
  const leave = useEffectEvent(onLeave);
  useEffect(() => {
    const listening = new AbortController();
    const { signal } = listening;
    window.addEventListener('blur', () => leave(), { signal });
    document.addEventListener('visibilitychange', () => leave(), { signal });
    return () => listening.abort();
  }, []);
}

/** Dictates from `hold` until `release`. */
function useHold({ status, start, stop }: FieldDictation) {
  const [isHeld, setHeld] = useState(false);
  if (isHeld && status === 'idle') setHeld(false);
  const release = () => {
    if (!isHeld) return;
    setHeld(false);
    stop();
  };
  useOnLeave(release);
  return {
    isHeld,
    hold() {
      start();
      setHeld(true);
    },
    release,
  };
}

/** Dictates while the user holds Space or Enter on the button. Returns the button's handlers. */
function useHeldButton(dictation: FieldDictation) {
  const { isHeld, hold, release } = useHold(dictation);
  const isButtonKey = ({ key }: KeyboardEvent) => key === ' ' || key === 'Enter';
  return {
    isHeld,
    onKeyDown(event: KeyboardEvent) {
      if (!isButtonKey(event)) return;
      // Keep the browser from firing `click`, which would stop the dictation.
      event.preventDefault();
      if (event.repeat) return;
      if (dictation.status === 'idle') hold();
      else dictation.stop();
    },
    onKeyUp(event: KeyboardEvent) {
      if (!isButtonKey(event)) return;
      event.preventDefault();
      release();
    },
  };
}

const modifiers = /^(Alt|Control|Meta|Shift)(Left|Right)$/;

/** How long the right Alt key must be held. A shorter press may belong to a character such as "@". */
const longPressMs = 500;

/** Dictates while the user holds the right Alt key in the field. Returns whether the key is held. */
function useHeldAlt(dictation: FieldDictation, inputRef?: RefObject<HTMLElement | null>): boolean {
  const { isHeld, hold, release } = useHold(dictation);
  /** Whether the right Alt key is held in the field, without any other key. */
  const [isAlone, setAlone] = useState(false);
  useOnLeave(() => setAlone(false));
  const isInField = () => inputRef?.current && inputRef.current === document.activeElement;

  const heldLong = useEffectEvent(() => {
    if (isInField() && dictation.status === 'idle') hold();
  });
  useEffect(() => {
    if (!isAlone) return undefined;
    const timer = setTimeout(() => heldLong(), longPressMs);
    return () => clearTimeout(timer);
  }, [isAlone]);

  const pressed = useEffectEvent((event: globalThis.KeyboardEvent) => {
    const { code, key, repeat, ctrlKey, metaKey, shiftKey } = event;
    if (repeat && code === 'AltRight') return;
    // On keyboards where this key is called `AltGraph`, it only types special characters.
    const isAlt = code === 'AltRight' && key !== 'AltGraph';
    setAlone(Boolean(isAlt && !ctrlKey && !metaKey && !shiftKey && isInField()));
    // The user holds the right Alt key to type a character or a shortcut, so cancel the dictation.
    if (isHeld && !modifiers.test(code)) dictation.undo();
  });
  const released = useEffectEvent(({ code }: globalThis.KeyboardEvent) => {
    if (code !== 'AltRight') return;
    setAlone(false);
    release();
  });
  useEffect(() => {
    const listening = new AbortController();
    const { signal } = listening;
    window.addEventListener('keydown', (event) => pressed(event), { signal });
    window.addEventListener('keyup', (event) => released(event), { signal });
    return () => listening.abort();
  }, []);
  return isHeld;
}

/** Dictates while the user holds a key: the right Alt key in the field, or Space or Enter on the button. */
export function useHoldToTalk(dictation: FieldDictation, inputRef?: RefObject<HTMLElement | null>) {
  const { isHeld, ...buttonKeys } = useHeldButton(dictation);
  const isAltHeld = useHeldAlt(dictation, inputRef);
  return { held: isHeld || isAltHeld, buttonKeys };
}
