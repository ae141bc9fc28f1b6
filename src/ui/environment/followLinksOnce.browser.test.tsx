/*
 * Checks with real double clicks that the second click is kept from links but still reaches
 * buttons.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { followLinksOnce } from './followLinksOnce.ts';

test('a double click opens a link once, and presses a button twice', async () => {
  followLinksOnce();
  // Cancels the first click, which `followLinksOnce` lets through, so that the test page doesn't
  // navigate away.
  const open = vi.fn((event: { preventDefault: () => void }) => event.preventDefault());
  const press = vi.fn();
  renderElement(
    <>
      <a href="/car-park" onClick={open}>
        Car park
      </a>
      <button type="button" onClick={press}>
        Later
      </button>
    </>,
  );
  await page.getByRole('link').dblClick();
  expect(open).toHaveBeenCalledOnce();
  await page.getByRole('button').dblClick();
  expect(press).toHaveBeenCalledTimes(2);
});
