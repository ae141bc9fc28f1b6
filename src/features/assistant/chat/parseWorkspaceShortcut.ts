/*
 * Translates a keydown event into an action of the workspace, or into undefined if the keys mean
 * nothing here.
 */
import { isComposing } from '#ui/environment/isComposing.ts';
import { isApplePlatform } from './shortcuts.ts';

export type WorkspaceShortcut =
  | { action: 'palette' | 'toggleReview' | 'toggleSidebar' | 'newThread' }
  /** Opens one of the recent threads, counted from zero. */
  | { action: 'jumpThread'; index: number };

/**
 * An input of one of these types takes no typed text, so the shortcuts keep working while it has
 * the focus.
 */
const buttonTypes = ['button', 'checkbox', 'radio', 'submit', 'reset', 'range', 'color', 'file'];

function isTextEntry(target: EventTarget | null): boolean {
  if (!(target instanceof HTMLElement)) return false;
  if (target instanceof HTMLInputElement) return !buttonTypes.includes(target.type);
  return target.isContentEditable || target.matches('textarea, select');
}

/** What the keys ask for, wherever the keyboard layout puts their letters. While the user types, only the palette. */
export function parseWorkspaceShortcut(
  event: KeyboardEvent,
  apple = isApplePlatform(),
): WorkspaceShortcut | undefined {
  const { code, key, altKey, shiftKey, metaKey, ctrlKey } = event;
  const modified = apple ? metaKey && !ctrlKey : ctrlKey && !metaKey;
  if (isComposing(event) || !modified || shiftKey) return undefined;

  // The physical key wins: `KeyN` gives N even if the layout types 'т'. Otherwise a single
  // character counts, while a name such as 'Enter' gives false.
  const letter = /^Key([A-Z])$/.exec(code)?.[1] ?? (key.length === 1 && key.toUpperCase());
  if (letter === 'K' && !altKey) return { action: 'palette' };
  // The palette is decided above this line, which is why it also opens from a text field.
  if (isTextEntry(event.target)) return undefined;
  if (letter === 'B') return { action: altKey ? 'toggleReview' : 'toggleSidebar' };
  if (altKey) return undefined;
  if (letter === 'N') return { action: 'newThread' };
  // `Digit3` gives '3' and thus index 2. Zero matches neither pattern, so it asks for nothing.
  const digit = /^Digit([1-9])$/.exec(code)?.[1] ?? /^[1-9]$/.exec(key)?.[0];
  return digit ? { action: 'jumpThread', index: Number(digit) - 1 } : undefined;
}
