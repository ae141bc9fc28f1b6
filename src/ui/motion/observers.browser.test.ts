/*
 * Runs the tab slides and the icon swaps in a browser, on the whole document body. Both observers
 * start before each test and are disconnected after it. The tests change the DOM, let the
 * observers run, and then inspect the animations, the ghost elements or the computed styles.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { observeIconSwaps } from './iconSwaps.ts';
import { observeTabSlides } from './tabSlides.ts';

let stop: (() => void)[];

beforeEach(() => {
  stop = [observeTabSlides(), observeIconSwaps()];
});
afterEach(() => {
  // The observers end first, so that they don't react when the body is cleared.
  for (const end of stop) end();
  document.body.replaceChildren();
});

/** Waits until the mutation observers have run. */
const observed = () => Promise.resolve();
const ghosts = () => [...document.querySelectorAll<HTMLElement>('.vl-tab-slide-ghost')];

function showTabs(style = '[aria-selected=true] { background: teal }', around = '') {
  document.body.innerHTML = `<style>button { width: 80px; border: 0; background: none } ${style}</style>
    <div ${around}><div id="tabs" style="display: flex">
      <button aria-selected="true">A</button><button>B</button><button>C</button>
    </div></div>`;
  return [...document.querySelectorAll<HTMLElement>('#tabs button')];
}

async function select(tabs: HTMLElement[], chosen: number) {
  // All tabs change in one synchronous pass, so the observer gets the lost and the gained
  // selection in the same batch, which it needs to pair them.
  tabs.forEach((tab, i) => (tab.ariaSelected = String(i === chosen)));
  await observed();
}

test('slides the background of the selected tab to the next one, and removes its temporary element and styles', async () => {
  const tabs = showTabs();
  await select(tabs, 1);
  const [ghost] = ghosts();
  const slide = ghost!.getAnimations()[0]!;
  expect(slide.effect!.getComputedTiming().duration).toBe(220);
  expect(getComputedStyle(ghost!).backgroundColor).toBe('rgb(0, 128, 128)');
  // While the ghost shows the colour, the new tab's own background is transparent.
  expect(getComputedStyle(tabs[1]!).backgroundColor).toBe('rgba(0, 0, 0, 0)');

  slide.pause();
  // Freezes the slide at 60 of its 220 ms, so that the next selection interrupts it at a known
  // place. The new ghost must start there, within half a pixel.
  slide.currentTime = 60;
  const left = ghost!.getBoundingClientRect().left;
  await select(tabs, 2);
  expect(ghosts()).toHaveLength(1);
  const second = ghosts()[0]!;
  second.getAnimations()[0]!.pause();
  expect(second.getBoundingClientRect().left).toBeCloseTo(left, 0);

  second.getAnimations()[0]!.finish();
  await expect.poll(ghosts).toEqual([]);
  // Empty `style` attributes may stay behind, but the only one with content must be that of the
  // tab row.
  const styles = [...document.querySelectorAll('[style]')].map((tab) => tab.getAttribute('style'));
  expect(styles.filter(Boolean)).toEqual(['display: flex;']);
});

test('keeps the background at the new tab after the slide, even if the tabs have transitions of their own', async () => {
  const tabs = showTabs(
    '[aria-selected=true] { background: teal } button { transition: background 1s }',
  );
  await select(tabs, 1);
  ghosts()[0]!.getAnimations()[0]!.finish();
  await expect.poll(ghosts).toEqual([]);
  expect(getComputedStyle(tabs[1]!).backgroundColor).toBe('rgb(0, 128, 128)');
});

// An undefined style gives the default teal background, so in the second case only the attribute
// can prevent the slide.
test.each([
  ['tabs that differ only in their text colour', '[aria-selected=true] { color: teal }', ''],
  ['tabs with data-tab-slide set to off', undefined, 'data-tab-slide="off"'],
])("doesn't animate %s", async (_case, style, around) => {
  await select(showTabs(style, around), 1);
  expect(ghosts()).toEqual([]);
});

test('animates an icon that replaces another icon, but not an icon in an empty element', async () => {
  // The first button loses one icon and gains another in the same batch, while the second only
  // gains one.
  document.body.innerHTML = '<button><svg class="animate-spin"></svg></button><button></button>';
  const [busy, empty] = document.querySelectorAll('button');
  busy!.innerHTML = '<svg class="lucide"></svg>';
  empty!.innerHTML = '<svg class="lucide"></svg>';
  await observed();
  expect(busy!.firstElementChild!.getAnimations()).toHaveLength(1);
  expect(empty!.firstElementChild!.getAnimations()).toHaveLength(0);
});
