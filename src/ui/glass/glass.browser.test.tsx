/*
 * Tests the glass components in a real browser, because they depend on layout, canvas, image
 * decoding and pointer events. Lenses and React updates arrive with a delay, so the tests poll the
 * document until the expected state appears. The tests of the tab bar collect each call of
 * `onChange` in a list, which reveals double selections as well as missing ones.
 */
import { useState } from 'react';
import { afterEach, expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { userEvent } from 'vitest/browser';
import '#ui/styles/styles.css';
import { SkinContext } from '#ui/palette/skinContext.ts';
import { GlassSurface, type GlassSurfaceProps } from './GlassSurface.tsx';
import { getGlassLens } from './lensCache.ts';
import { LiquidTabBar } from './LiquidTabBar.tsx';

afterEach(() => {
  // The tests search the whole document, so an element left behind could be found by the next
  // test.
  document.body.replaceChildren();
});

test('distorts the content behind a surface once its map is ready, and again after a change of size', async () => {
  renderElement(<GlassSurface style={{ width: 120, height: 60 }} />);
  const surface = () => document.querySelector<HTMLElement>('.vl-glass-surface')!;
  const filterWidth = () => surface()?.querySelector('filter')?.getAttribute('width');
  await expect.poll(filterWidth).toBe('120');
  expect(surface().dataset.refract).toBe('');

  // Changes the element directly, so only the observer of its size can trigger the new lens.
  surface().style.width = '140px';
  await expect.poll(filterWidth).toBe('140');
  // Only the first lens has a pending state. After a change of size, the old lens stays until the
  // new one is ready.
  expect(surface().dataset.lens).toBeUndefined();
});

// Each case breaks exactly one condition for the distortion: the material, the `refraction`
// property or the skin.
test.each<[string, GlassSurfaceProps, string]>([
  ['a soft surface', { material: 'soft' }, 'default'],
  ['a surface without refraction', { refraction: false }, 'default'],
  ['a surface of another skin', {}, 'cyber'],
])("doesn't distort the content behind %s", async (_case, props, skinId) => {
  renderElement(
    <SkinContext value={{ skinId, appearance: 'light', slots: {} }}>
      <GlassSurface {...props} style={{ width: 120, height: 60 }} />
    </SkinContext>,
  );
  await expect.poll(() => document.querySelector('.vl-glass-surface')).toBeTruthy();
  const surface = document.querySelector<HTMLElement>('.vl-glass-surface')!;
  expect(surface.querySelector('filter')).toBeNull();
  expect(surface.dataset.lens).toBeUndefined();
});

test('keeps the 24 distortion maps that were used last', () => {
  const lens = (width: number) => getGlassLens(width, 10, 5, 'panel');
  const [first, second] = [lens(31), lens(32)];
  // Adds 22 widths, 33 to 54, so that the cache holds exactly 24 entries together with 31 and 32.
  for (let width = 33; width < 55; width++) lens(width);
  // This request also makes 31 the most recently used entry, which leaves 32 as the oldest.
  expect(lens(31)).toBe(first);
  // The 25th entry pushes out 32, so the last line of the test gets a newly made object for it.
  lens(55);
  expect(lens(31)).toBe(first);
  expect(lens(32)).not.toBe(second);
});

const names = ['Record', 'Chat', 'Me'];

function Tabs({ onChange }: { onChange: (value: string) => void }) {
  const [value, setValue] = useState('Record');
  return (
    <LiquidTabBar
      label="Main"
      value={value}
      onChange={(next) => {
        // The bar keeps no selection of its own, so the lens and `aria-current` change only if the
        // new value is passed back.
        setValue(next);
        onChange(next);
      }}
      tabs={names.map((name) => ({ value: name, label: name }))}
    />
  );
}

test('selects a tab by click, drag or keyboard, each time exactly once', async () => {
  const chosen: string[] = [];
  renderElement(<Tabs onChange={(value) => chosen.push(value)} />);
  const tab = (name: string) =>
    [...document.querySelectorAll('button')].find((button) => button.textContent === name)!;
  await expect.poll(() => tab('Chat')).toBeTruthy();

  await userEvent.click(tab('Chat'));
  await userEvent.dragAndDrop(tab('Chat'), tab('Me'));
  expect(chosen).toEqual(['Chat', 'Me']);

  tab('Me').focus();
  await userEvent.keyboard('{ArrowRight}');
  expect(document.activeElement).toBe(tab('Record'));
  await userEvent.keyboard('{ArrowLeft}{Home}{Enter}');
  // The arrow keys and Home select at once. Enter clicks the focused tab, which reports Record a
  // second time.
  expect(chosen).toEqual(['Chat', 'Me', 'Record', 'Me', 'Record', 'Record']);
  expect(tab('Record').ariaCurrent).toBe('page');
});

test('keeps the selected tab if a drag is cancelled', async () => {
  const chosen: string[] = [];
  renderElement(<Tabs onChange={(value) => chosen.push(value)} />);
  await expect.poll(() => document.querySelector('nav')).toBeTruthy();
  const bar = document.querySelector('nav')!;
  // The browser knows no active pointer for events made by a script, so the real method would
  // throw.
  bar.setPointerCapture = () => {};
  const send = (type: string, clientX: number) =>
    bar.lastElementChild!.dispatchEvent(
      new PointerEvent(type, { bubbles: true, isPrimary: true, clientX }),
    );
  send('pointerdown', 20);
  // Proves that the drag has begun. Otherwise, the empty list at the end would show nothing.
  await expect.poll(() => bar.dataset.dragging).toBe('true');
  send('pointermove', 300);
  send('pointercancel', 300);
  await expect.poll(() => bar.dataset.dragging).toBeUndefined();
  expect(chosen).toEqual([]);
});
