/*
 * Tests the path from a stored or chosen skin to the page: reading it from storage, resetting it
 * with the session, and showing its drawings, texts and appearance through `SkinProvider`. The
 * loaders of the catalogue are replaced, so each test decides when loading succeeds or fails. The
 * stores are shared by all tests, so the rendering tests first set the state that they rely on.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { resetSession } from '#transport/session/generation.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { setLanguage } from '#i18n/languages.ts';
import { t } from '#i18n/texts.ts';
import '#ui/styles/styles.css';
import { skinCatalog } from './catalog.ts';
import type { SkinId } from './ids.ts';
import { SkinProvider } from './SkinProvider.tsx';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';
import { readStoredAppearance, readStoredSkin, useSkinStore } from './skinStore.ts';

const root = document.documentElement;
/**
 * Keeps expected errors out of the output and records them, so that tests can check the messages.
 */
const log = vi.spyOn(console, 'error').mockImplementation(() => {});

beforeEach(() => {
  localStorage.clear();
  // A session token counts in either storage, so both must be empty before a test.
  sessionStorage.clear();
  // This forgets the recorded calls but keeps the silent implementation.
  log.mockClear();
});

// Without a session, even the valid `cyber` is deleted, but nothing is logged. `Cyber` is logged
// because ids are case-sensitive.
test.each([
  { stored: 'cyber', read: 'default', left: null, logged: 0 },
  { stored: 'cyber', session: localStorage, read: 'cyber', left: 'cyber', logged: 0 },
  { stored: 'cyber', session: sessionStorage, read: 'cyber', left: 'cyber', logged: 0 },
  { stored: 'Cyber', session: localStorage, read: 'default', left: null, logged: 1 },
])('keeps a stored skin only if the skin exists and there is a session: %o', (example) => {
  localStorage.setItem('vorlane.skin', example.stored);
  example.session?.setItem('vorlane.refresh_token', 'token');
  expect(readStoredSkin()).toBe(example.read);
  expect(localStorage.getItem('vorlane.skin')).toBe(example.left);
  expect(log).toHaveBeenCalledTimes(example.logged);
});

test('the end of a session resets the skin, but not the appearance', () => {
  useSkinStore.getState().setSkin('ink');
  useSkinStore.getState().setAppearance('dark');
  // The setter throws before it changes anything, so `ink` is still the chosen skin when the
  // session is reset.
  expect(() => useSkinStore.getState().setSkin('Ink' as SkinId)).toThrow('Unknown skin id: Ink');
  resetSession();
  expect(useSkinStore.getState()).toMatchObject({ skinId: 'default', appearance: 'dark' });
  expect(localStorage.getItem('vorlane.skin')).toBeNull();
  expect(readStoredAppearance()).toBe('dark');
});

/**
 * The text of the slot shows which skin is active: a drawing replaces `plain mark`.
 */
function open(): HTMLElement {
  return renderElement(
    <SkinProvider>
      <SkinSlot name="brand.mark" fallback="plain mark" />
    </SkinProvider>,
  );
}

test('shows signed-in users the chosen skin with its drawings and texts', async () => {
  await setLanguage('zh');
  vi.spyOn(skinCatalog.doudou, 'loadSlots').mockResolvedValue({ 'brand.mark': () => 'paw' });
  // Setting the state directly skips the setters, so nothing is written to the storage.
  useSkinStore.setState({ skinId: 'doudou', appearance: 'dark' });
  useAuthStore.setState({ authed: false });
  const place = open();
  // Signed-out users get the default skin although the store holds `doudou`. The appearance
  // applies to them all the same.
  await expect.poll(() => root.dataset).toMatchObject({ skin: 'default', appearance: 'dark' });
  expect(place.textContent).toBe('plain mark');

  useAuthStore.setState({ authed: true });
  await expect.poll(() => place.textContent).toBe('paw');
  // `doudou` supports only light, so the preference for dark has no effect while it is shown.
  expect(root.dataset).toMatchObject({ skin: 'doudou', appearance: 'light' });
  const slogan = () => t('userMenu.aboutSlogan');
  expect(slogan()).toBe('Vorlane · 做你的史官');

  // The spy starts here, so the count covers only the changes that follow.
  const fading = vi.spyOn(document, 'startViewTransition');
  useSkinStore.getState().setSkin('default');
  await expect.poll(() => place.textContent).toBe('plain mark');
  expect(slogan()).toBe('Vorlane · 让每次对话都成为知识');
  expect(fading).toHaveBeenCalledTimes(1);

  useAuthStore.setState({ authed: false });
  useSkinStore.getState().setAppearance('light');
  await expect.poll(() => root.dataset.appearance).toBe('light');
  // The count is still 1, so the change of appearance for a signed-out user made no further fade.
  expect(fading).toHaveBeenCalledTimes(1);
});

test('shows only the last of two quick choices, and shows the default skin if loading fails', async () => {
  // This placeholder is replaced as soon as the promise below is created. Calling `finish` then
  // completes the loading of `ink` at a moment that the test chooses.
  let finish = (_slots: object) => {};
  vi.spyOn(skinCatalog.ink, 'loadSlots').mockReturnValue(
    new Promise((resolve) => (finish = resolve as never)),
  );
  vi.spyOn(skinCatalog.pink, 'loadSlots').mockResolvedValue({ 'brand.mark': () => 'heart' });
  useSkinStore.setState({ skinId: 'ink', appearance: 'light' });
  useAuthStore.setState({ authed: true });
  const place = open();
  useSkinStore.getState().setSkin('pink');
  await expect.poll(() => place.textContent).toBe('heart');
  // The drawings of `ink` arrive after those of `pink`, so they belong to an outdated choice and
  // must not appear.
  finish({ 'brand.mark': () => 'brush' });
  // Gives a promise callback the chance to run before the check.
  await Promise.resolve();
  expect(place.textContent).toBe('heart');

  vi.spyOn(skinCatalog.cyber, 'loadSlots').mockRejectedValue(new Error('offline'));
  useSkinStore.getState().setSkin('cyber');
  await expect.poll(() => root.dataset.skin).toBe('default');
  expect(log.mock.calls[0]![0]).toBe('[skin] 皮肤 cyber 加载失败，回退到 default');
  // The fallback is also stored, so the next visit doesn't start with the skin that failed.
  expect(localStorage.getItem('vorlane.skin')).toBe('default');
});

test("changes the appearance even if the colours can't be computed", async () => {
  // Every attempt to read a computed style now fails, but the attribute for dark mode must still
  // be set and the error logged.
  const styles = vi.spyOn(window, 'getComputedStyle').mockImplementation(() => {
    throw new Error('no styles');
  });
  useSkinStore.setState({ skinId: 'default', appearance: 'dark' });
  const place = open();
  await expect.poll(() => place.textContent).toBe('plain mark');
  await expect.poll(() => root.dataset.appearance).toBe('dark');
  await expect.poll(() => log.mock.lastCall?.[0]).toContain('[skin]');
  // The spy replaces a function of the whole window, so it must not outlast this test.
  styles.mockRestore();
});
