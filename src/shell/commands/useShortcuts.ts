/*
 * Connects key presses anywhere in the window to the commands, using the scope from the context.
 */
import { useEffect, useEffectEvent } from 'react';
import { useCommandScope } from './commandScope.ts';
import { shortcutFor } from './shortcutFor.ts';

/** Handles the keyboard shortcuts that work on every page of the workspace. */
export function useShortcuts(): void {
  const scope = useCommandScope();
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    // A key press that another handler has already dealt with is left alone.
    const shortcut = event.defaultPrevented ? undefined : shortcutFor(event);
    if (!shortcut) return;
    event.preventDefault();
    shortcut.run(scope);
  });
  // The listener is added once, and the effect event still sees the latest scope.
  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKeyDown(event);
    window.addEventListener('keydown', listener);
    return () => window.removeEventListener('keydown', listener);
  }, []);
}
