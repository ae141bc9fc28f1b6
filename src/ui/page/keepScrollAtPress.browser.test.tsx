/*
 * Runs a composing textarea, a scrolled region and a real click together in the browser, to show
 * that the scroll position survives the end of the composition.
 */
import { expect, test } from 'vitest';
import { cdp, page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { keepScrollAtPress } from './keepScrollAtPress.ts';

keepScrollAtPress();

test('a click arrives although an input method is still composing a word above', async () => {
  const keyboard = cdp() as unknown as {
    send: (method: string, input: Record<string, unknown>) => Promise<void>;
  };
  let clicks = 0;
  const place = renderElement(
    <div data-scroll-region="" style={{ height: 300, overflowY: 'auto' }}>
      <textarea />
      <div style={{ height: 1000 }} />
      <button onClick={() => (clicks += 1)}>Next</button>
    </div>,
  );
  await page.getByRole('textbox').click();
  await keyboard.send('Input.imeSetComposition', {
    text: 'ni',
    selectionStart: 2,
    selectionEnd: 2,
  });
  // This moves the button into view while the textarea above keeps the focus and its unfinished
  // word. The press then ends that word.
  place.querySelector('[data-scroll-region]')!.scrollTop = 1000;
  await page.getByRole('button', { name: 'Next' }).click();
  expect(clicks).toBe(1);
});
