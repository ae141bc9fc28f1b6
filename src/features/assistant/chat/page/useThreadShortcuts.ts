/*
 * Two key chords, pressed anywhere in the window, reach the callbacks of the caller through one
 * keydown listener that stays attached from mount to unmount.
 */
import { useEffect, useEffectEvent } from 'react';
import { isComposing } from '#ui/environment/isComposing.ts';
import { isApplePlatform } from '../shortcuts.ts';

interface ThreadShortcuts {
  /** Returns whether there was an answer to stop. */
  stop: () => boolean;
  copyLast: () => void;
}

function hasModifier({ ctrlKey, metaKey, altKey }: KeyboardEvent): boolean {
  // Ctrl and Command held together count as neither, on any platform.
  const hasModifier = isApplePlatform() ? metaKey && !ctrlKey : ctrlKey && !metaKey;
  return hasModifier && !altKey;
}

/** Handles the shortcuts that work anywhere in the window while a thread is shown. */
export function useThreadShortcuts({ stop, copyLast }: ThreadShortcuts): void {
  const press = useEffectEvent((event: KeyboardEvent) => {
    if (isComposing(event) || !hasModifier(event)) return;
    const { code, key, shiftKey } = event;
    const isStop = !shiftKey && (code === 'Period' || key === '.');
    const isCopy = shiftKey && (code === 'KeyC' || key.toLowerCase() === 'c');
    // If `stop` finds no answer to stop, the key keeps its default effect in the browser.
    if (isStop && stop()) event.preventDefault();
    if (!isCopy) return;
    event.preventDefault();
    copyLast();
  });
  // The empty dependency list is enough, because the effect event sees the callbacks of the latest
  // render.
  useEffect(() => {
    const listen = (event: KeyboardEvent) => press(event);
    window.addEventListener('keydown', listen);
    return () => window.removeEventListener('keydown', listen);
  }, []);
}
