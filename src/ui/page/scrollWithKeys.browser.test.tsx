/*
 * Sends real key presses to a heading, a button and a field beside one scrolling region. The steps
 * share its scroll position, so each expected value builds on the one before.
 */
import { afterEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { scrollWithKeys } from './scrollWithKeys.ts';

scrollWithKeys();
afterEach(() => (document.activeElement as HTMLElement).blur());

test('scrolls the text beside a focused heading by keyboard, but not when a field or button handles the key', async () => {
  const place = renderElement(
    <section>
      <h1 tabIndex={-1}>Title</h1>
      <button>Press</button>
      <input />
      <div data-scroll-region="" style={{ height: 200, overflowY: 'auto' }}>
        <div style={{ height: 1000 }} />
      </div>
    </section>,
  );
  const region = place.querySelector('[data-scroll-region]')!;
  const press = async (element: string, key: string) => {
    place.querySelector<HTMLElement>(element)!.focus();
    await userEvent.keyboard(key);
    return region.scrollTop;
  };
  // A page is 0.875 of the height: 200 * 0.875 = 175.
  expect(await press('h1', '{PageDown}')).toBe(175);
  expect(await press('button', ' ')).toBe(175);
  expect(await press('input', '{End}')).toBe(175);
  expect(await press('h1', '{Shift>}{End}{/Shift}')).toBe(175);
  // Infinity is clamped to the scroll height of 1000, and the browser stops at 1000 - 200 = 800.
  expect(await press('button', '{End}')).toBe(800);
  expect(await press('h1', '{Home}')).toBe(0);
});
