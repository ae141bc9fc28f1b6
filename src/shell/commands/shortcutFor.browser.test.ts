/*
 * Checks which shortcut a key press selects, depending on the modifier keys, the physical key and
 * the element that receives the event. The table passes `false` for the platform, so Control is
 * the modifier there, and the last test covers Command. Results are compared by `keys`, and no
 * command is run.
 */
import { expect, test } from 'vitest';
import { shortcutFor } from './shortcutFor.ts';

const ctrl = { ctrlKey: true };
const command = { metaKey: true };

// Control+N finds nothing here, because the new thread command has keys only in the desktop
// application. The Cyrillic letter still gives "Mod+B", because `code` is "KeyB".
test.each<[keys: KeyboardEventInit, where: string, asked: string | undefined]>([
  [{ ...ctrl, code: 'KeyK', key: 'k' }, 'textarea', 'Mod+K'],
  [{ ...ctrl, code: 'KeyB', key: 'b' }, 'input', undefined],
  [{ ...ctrl, code: 'KeyB', key: 'b' }, 'button', 'Mod+B'],
  [{ ...ctrl, altKey: true, code: 'KeyB', key: '∫' }, 'div', 'Mod+Alt+B'],
  [{ ...ctrl, shiftKey: true, code: 'KeyB', key: 'B' }, 'div', undefined],
  [{ ...ctrl, code: 'KeyB', key: 'и' }, 'div', 'Mod+B'],
  [{ ...ctrl, code: 'KeyN', key: 'n' }, 'div', undefined],
  [{ ...ctrl, code: 'Digit3', key: '3' }, 'div', 'Mod+3'],
  [{ ...ctrl, code: 'Digit0', key: '0' }, 'div', undefined],
  [{ ...ctrl, ...command, code: 'KeyK', key: 'k' }, 'div', undefined],
  [{ ...ctrl, isComposing: true, code: 'KeyK', key: 'k' }, 'div', undefined],
  [{ code: 'KeyK', key: 'k' }, 'div', undefined],
])('finds the right shortcut for %j in a %s', (keys, where, asked) => {
  // `shortcutFor` looks at `event.target`, which stays null until the event is dispatched to an
  // element.
  let seen: KeyboardEvent;
  const place = document.body.appendChild(document.createElement(where));
  place.addEventListener('keydown', (event) => (seen = event as KeyboardEvent), { once: true });
  place.dispatchEvent(new KeyboardEvent('keydown', keys));
  expect(shortcutFor(seen!, false)?.keys).toBe(asked);
  place.remove();
});

test('on Apple platforms, uses the Command key instead of the Control key', () => {
  const press = (keys: KeyboardEventInit) =>
    shortcutFor(new KeyboardEvent('keydown', { code: 'KeyB', key: 'b', ...keys }), true);
  expect(press(command)?.keys).toBe('Mod+B');
  expect(press(ctrl)).toBeUndefined();
});
