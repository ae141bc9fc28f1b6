/*
 * Browser tests of the path from a stored preference to the visible page: colours and attributes
 * on the root element, the appearance in the skin context, and drawings in slots. Each test clears
 * the storage, then `open` reloads the store from it and renders a small probe component. Sheets,
 * skins and drawings load asynchronously, so most results are polled, not read at once.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { renderElement, undraw } from '#base/testing/renderElement.ts';
import { cdp } from 'vitest/browser';
import { useSkinContext } from '#ui/palette/skinContext.ts';
import '#ui/styles/styles.css';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';
import {
  readThemePreferences,
  updateThemePreferences,
  useThemePreferencesStore,
} from './preferences.ts';
import { styleCatalog, type StyleOption } from './styleCatalog.ts';
import { ThemePreferencesProvider } from './ThemePreferencesProvider.tsx';

/**
 * The dataset is a live view of the root element's attributes, so reading it once here is enough.
 */
const { dataset } = document.documentElement;
const token = (name: string) =>
  getComputedStyle(document.documentElement).getPropertyValue(name).trim();

/**
 * Exposes the context's appearance as an attribute and one slot as text, so that tests can read
 * both from the DOM.
 */
function Screen() {
  const { appearance } = useSkinContext();
  return (
    <p data-screen={appearance}>
      <SkinSlot name="icon.mic" fallback="plain microphone" />
    </p>
  );
}

async function open(): Promise<HTMLElement> {
  // The store is shared by all tests and doesn't notice `localStorage.clear()` in its own window,
  // so it is reset from the storage by hand.
  useThemePreferencesStore.setState(readThemePreferences());
  const place = renderElement(
    <ThemePreferencesProvider>
      <Screen />
    </ThemePreferencesProvider>,
  );
  await expect.poll(() => place.querySelector('p')).toBeTruthy();
  return place;
}

beforeEach(() => localStorage.clear());

test('applies and stores the chosen theme, and adopts a change from another tab', async () => {
  const place = await open();
  expect(dataset).toMatchObject({ ui2Theme: 'green', appearance: 'light', skin: 'default' });
  updateThemePreferences({ theme: 'cyber' });
  // Changes one field only. The later check for `cyber` with `dark` shows that partial changes are
  // merged.
  updateThemePreferences({ appearance: 'dark' });
  await expect.poll(() => token('--vl-bg')).toBe('4 10 8');
  await expect.poll(() => dataset.ui2Font).toBe('cyber');
  expect(place.querySelector('p')!.dataset.screen).toBe('dark');

  undraw();
  expect(dataset.ui2Font).toBeUndefined();
  await open();
  expect(useThemePreferencesStore.getState()).toEqual({ theme: 'cyber', appearance: 'dark' });

  // Browsers send storage events only to other windows, so the test fires one itself. It carries
  // no new value, so the theme can only come from the storage.
  const fireStorageEvent = (key: string | null) =>
    window.dispatchEvent(new StorageEvent('storage', { key }));
  localStorage.setItem('vorlane.ui2.preferences', '{"theme":"ocean"}');
  fireStorageEvent('vorlane.ui2.preferences');
  await expect.poll(() => dataset.ui2Theme).toBe('ocean');
  localStorage.clear();
  fireStorageEvent(null);
  await expect.poll(() => dataset.ui2Theme).toBe('green');
});

test("follows the system's appearance, except in a light-only theme", async () => {
  const showSystem = (value: string) =>
    cdp().send('Emulation.setEmulatedMedia', {
      features: [{ name: 'prefers-color-scheme', value }],
    });
  await showSystem('dark');
  localStorage.setItem('vorlane.ui2.preferences', '{"theme":"mono","appearance":"system"}');
  await open();
  expect(dataset.appearance).toBe('dark');
  await showSystem('light');
  await expect.poll(() => dataset.appearance).toBe('light');
  await showSystem('dark');
  await expect.poll(() => dataset.appearance).toBe('dark');
  // The system is still dark here, so `light` can only come from the theme.
  updateThemePreferences({ theme: 'holland' });
  await expect.poll(() => dataset.appearance).toBe('light');
  await showSystem('');
});

test('applies a style together with its drawings, and shows the default style if loading fails', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  // This is the catalog's own object, not a copy, so the spy also replaces the loader that the
  // provider uses.
  const glyph = styleCatalog.findOption('glyph', 'ink') as Required<StyleOption>;
  const load = vi.spyOn(glyph, 'loadSlots');
  load.mockResolvedValueOnce({ 'icon.mic': () => 'brush microphone' });
  const place = await open();
  updateThemePreferences({ theme: 'ink' });
  await expect.poll(() => place.textContent).toBe('brush microphone');
  expect(dataset.ui2Glyph).toBe('ink');

  // Leaving the theme first matters: styles equal to those loaded last aren't loaded again, so the
  // rejected loader would never be called.
  updateThemePreferences({ theme: 'green' });
  await expect.poll(() => dataset.ui2Glyph).toBe('line');
  load.mockRejectedValueOnce(new Error('offline'));
  updateThemePreferences({ theme: 'ink' });
  await expect.poll(() => dataset.ui2Theme).toBe('ink');
  await expect.poll(() => log.mock.calls.length).toBe(1);
  // Only the styles fall back to the default. The colours of `ink` stay, as the theme attribute
  // shows.
  expect(dataset.ui2Glyph).toBe('line');
  expect(place.textContent).toBe('plain microphone');
  log.mockRestore();
});
