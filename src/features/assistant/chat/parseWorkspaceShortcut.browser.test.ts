/*
 * Checks which key presses the parser accepts, by sending real keyboard events to elements of
 * different kinds.
 */
import { expect, test } from 'vitest';
import { parseWorkspaceShortcut } from './parseWorkspaceShortcut.ts';

const ctrl = { ctrlKey: true };
const command = { metaKey: true };

// Several rows have a `key` that doesn't name the Latin letter, such as '∫' or the Cyrillic 'т',
// so they pass only if `code` decides.
test.each<[keys: KeyboardEventInit, where: string, asked: object | undefined]>([
  [{ ...ctrl, code: 'KeyK', key: 'k' }, 'textarea', { action: 'palette' }],
  [{ ...ctrl, code: 'KeyB', key: 'b' }, 'input', undefined],
  [{ ...ctrl, code: 'KeyB', key: 'b' }, 'button', { action: 'toggleSidebar' }],
  [{ ...ctrl, altKey: true, code: 'KeyB', key: '∫' }, 'div', { action: 'toggleReview' }],
  [{ ...ctrl, shiftKey: true, code: 'KeyB', key: 'B' }, 'div', undefined],
  [{ ...ctrl, code: 'KeyN', key: 'т' }, 'div', { action: 'newThread' }],
  [{ ...ctrl, code: 'Digit3', key: '3' }, 'div', { action: 'jumpThread', index: 2 }],
  [{ ...ctrl, code: 'Digit0', key: '0' }, 'div', undefined],
  [{ ...ctrl, ...command, code: 'KeyK', key: 'k' }, 'div', undefined],
  [{ ...ctrl, isComposing: true, code: 'KeyK', key: 'k' }, 'div', undefined],
  [{ code: 'KeyK', key: 'k' }, 'div', undefined],
])('%j in a %s', (keys, where, asked) => {
  let seen: KeyboardEvent;
  const place = document.body.appendChild(document.createElement(where));
  // Dispatching gives the event a target, which the parser needs to recognize text fields. The
  // listener runs during `dispatchEvent`, so `seen` is set before the check below.
  place.addEventListener('keydown', (event) => (seen = event as KeyboardEvent), { once: true });
  place.dispatchEvent(new KeyboardEvent('keydown', keys));
  expect(parseWorkspaceShortcut(seen!, false)).toEqual(asked);
  place.remove();
});

// These events are never dispatched, so their target is null and counts as no text field.
test('on Apple platforms the command key takes the place of the control key', () => {
  const press = (keys: KeyboardEventInit) =>
    parseWorkspaceShortcut(new KeyboardEvent('keydown', { code: 'KeyB', key: 'b', ...keys }), true);
  expect(press(command)).toEqual({ action: 'toggleSidebar' });
  expect(press(ctrl)).toBeUndefined();
});
