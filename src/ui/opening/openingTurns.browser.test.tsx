/*
 * Asks for a turn with different fields focused and with a menu closed or open, and checks whether
 * the callback runs at once.
 */
import { expect, test } from 'vitest';
import { draw } from '#base/testing/draw.ts';
import { waitToOpen } from './openingTurns.ts';

/** Whether a window that opens by itself may do so at once. */
function mayOpen(): boolean {
  let isOpen = false;
  // Ends the turn immediately, because a turn that stays in the shared queue would block the next
  // call.
  waitToOpen(() => (isOpen = true))();
  return isOpen;
}

test('a window waits for a sentence and for an open menu, but for no check box', () => {
  const place = draw(
    <>
      <input type="checkbox" defaultChecked />
      <input defaultValue="Dear" />
      <div role="menu" data-state="closed" />
    </>,
  );
  const [box, field] = place.querySelectorAll('input');
  field!.focus();
  expect(mayOpen()).toBe(false);
  box!.focus();
  expect(mayOpen()).toBe(true);
  place.querySelector<HTMLElement>('[role="menu"]')!.dataset.state = 'open';
  expect(mayOpen()).toBe(false);
});
