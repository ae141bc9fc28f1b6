/*
 * Loads the stylesheet in a browser and checks which colours the tokens lead to. The root element
 * is shared: its data attributes stand for skin and appearance, and its inline style holds both
 * overridden tokens and the written palette. The palette's cache and the list of reported tokens
 * outlive a single test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { nextFrame } from '#base/nextFrame.ts';
import '#ui/styles/styles.css';
import { refreshPersonPalette } from './personPalette.ts';
import { syncThemeColor } from './themeColor.ts';
import { readRgbToken } from './tokens.ts';

const root = document.documentElement;
const value = (name: string) => root.style.getPropertyValue(`--vl-person-${name}`);

beforeEach(() => {
  // Also removes `--vl-person-c1`, without which the cached palette isn't reused, so the next
  // refresh writes all variables again.
  root.removeAttribute('style');
  root.dataset.skin = 'default';
});

test('adjusts the colours for people until they are readable, both in the light and the dark appearance', () => {
  root.dataset.appearance = 'light';
  expect(refreshPersonPalette()).toHaveLength(20);
  expect(value('c1')).toBe('52.92 100.8 214.2');
  expect(value('avatar-end-c1')).toBe('63 120 255');
  expect(value('avatar-end-c2')).toBe('222.27 122.76 41.85');
  expect(value('avatar-start-c2')).toBe('207.26 129 65.36');
  expect(value('c2')).toBe('160.13 88.44 30.15');
  expect(value('on-c2')).toBe('255 255 255');
  root.dataset.appearance = 'dark';
  refreshPersonPalette();
  // Lies 15% of the way from 63 120 255 to white: 63 + 0.15 × 192 = 91.8.
  expect(value('c1')).toBe('91.8 140.25 255');
  expect(value('on-c1')).toBe('0 0 0');
});

test('keeps the previous colours if a skin has no colours for people', () => {
  refreshPersonPalette();
  const before = value('c1');
  // The blank value hides the stylesheet's colour. It is trimmed to nothing, so the refresh ends
  // before it writes.
  root.style.setProperty('--vl-cat-1', ' ');
  expect(refreshPersonPalette()).toEqual([]);
  expect(value('c1')).toBe(before);
});

test("gives the browser's toolbar the colour of the page, and logs an invalid token only once", async () => {
  root.dataset.appearance = 'dark';
  syncThemeColor('dark', '--vl-bg');
  await nextFrame();
  const meta = document.querySelector<HTMLMetaElement>('meta[name="theme-color"]')!;
  expect(meta.content).toBe('#101714');

  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  root.style.setProperty('--vl-bg', '16 23');
  for (let time = 0; time < 2; time++) {
    syncThemeColor('dark', '--vl-bg');
    await nextFrame();
  }
  expect(readRgbToken('--vl-bg')).toEqual([128, 128, 128]);
  // The token is read three times, but its name is remembered after the first error.
  expect(log.mock.calls).toEqual([['Design token --vl-bg 不是合法的 "R G B" 值："16 23"']]);
  log.mockRestore();
});
