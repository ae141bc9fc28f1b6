/*
 * Checks when a dialog that nobody asked for has to wait: in a text field, beside an open menu,
 * after a recent press and in the middle of a composed word. Keys and clicks are real, but
 * `performance` stands still, so the pause after a press ends only when a test advances the clock.
 */
import { cdp, userEvent } from 'vitest/browser';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { waitToOpen } from './openingTurns.ts';

// Stop the clock, because a busy machine may take long between two keys.
beforeEach(() => void vi.useFakeTimers({ toFake: ['performance'] }));
afterEach(() => void vi.useRealTimers());

/** Whether a dialog that opens without a click may do so at once. */
function mayOpen(turn?: { urgent: boolean }): boolean {
  // `waitToOpen` calls back before it returns if the dialog may open. Calling the returned
  // function at once leaves the queue again, as a turn that is kept would block the later checks.
  let isOpen = false;
  waitToOpen(() => (isOpen = true), turn)();
  return isOpen;
}

test('delays a dialog while the user is in a text field or a menu is open, but not because the page has focused a field', async () => {
  const place = renderElement(
    <>
      <input defaultValue="Dear" />
      <input />
      <button onClick={() => document.querySelectorAll('input')[1]!.focus()}>Edit</button>
      <input type="checkbox" defaultChecked />
      <div role="menu" data-state="closed" />
    </>,
  );
  const [field, empty, box] = place.querySelectorAll('input');
  field!.focus();
  expect(mayOpen()).toBe(true);
  // Each way ends in the second field through an act of the user, even the button, whose handler
  // moves the focus.
  for (const enter of [
    () => userEvent.keyboard('{Tab}'),
    () => userEvent.click(empty!),
    () => userEvent.click(place.querySelector('button')!),
  ]) {
    field!.focus();
    await enter();
    // Ends the pause of 1500 ms, so that only the text field can still hold the dialog back. The
    // focused element is noted in a timeout after the press, hence the polling.
    vi.advanceTimersByTime(1500);
    await expect.poll(() => mayOpen()).toBe(false);
  }
  field!.focus();
  await userEvent.keyboard('!');
  expect(mayOpen({ urgent: true })).toBe(false);
  // An urgent dialog waits only for a pause in typing.
  vi.advanceTimersByTime(1500);
  expect(mayOpen({ urgent: true })).toBe(true);
  await expect.poll(() => mayOpen()).toBe(false);
  // A script moves the focus here, so the focused element is no longer the one that the user
  // touched last.
  box!.focus();
  expect(mayOpen()).toBe(true);
  place.querySelector<HTMLElement>('[role="menu"]')!.dataset.state = 'open';
  expect(mayOpen({ urgent: true })).toBe(false);
});

test('delays even an urgent dialog while the user composes a word with an input method', async () => {
  // Ordinary key presses don't compose words, so the test drives the input method through the
  // browser's debugging protocol.
  const keyboard = cdp() as unknown as {
    send: (method: string, input: Record<string, unknown>) => Promise<void>;
  };
  renderElement(<input />)
    .querySelector('input')!
    .focus();
  await keyboard.send('Input.imeSetComposition', {
    text: 'ni',
    selectionStart: 2,
    selectionEnd: 2,
  });
  vi.advanceTimersByTime(1500);
  // The pause is over, so only the unfinished word can hold the dialog back.
  expect(mayOpen({ urgent: true })).toBe(false);
  await keyboard.send('Input.insertText', { text: '你' });
  // Finishing the word counts as a press itself and starts another pause.
  vi.advanceTimersByTime(1500);
  expect(mayOpen({ urgent: true })).toBe(true);
});
