/*
 * Checks that a noted scroll position returns once the content is tall enough, even if the region
 * was replaced meanwhile.
 */
import { expect, test } from 'vitest';
import { notePlace, returnToPlace } from './placeBeforeReload.ts';

function draw(height: number): HTMLElement {
  document.body.innerHTML = `<div data-scroll-region style="height: 100px; overflow: auto">
    <div style="height: ${height}px"></div>
  </div>`;
  return document.querySelector<HTMLElement>('[data-scroll-region]')!;
}

test('whoever read on before a reload does so as soon as the text is there again', async () => {
  draw(900).scrollTop = 500;
  notePlace();
  draw(50);
  returnToPlace();
  const region = draw(900);
  await expect.poll(() => region.scrollTop).toBe(500);
  // The first return already removed the stored place, so this one finds nothing and a new region
  // stays at 0.
  returnToPlace();
  expect(draw(900).scrollTop).toBe(0);
});
