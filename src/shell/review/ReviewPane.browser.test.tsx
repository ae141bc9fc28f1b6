/*
 * Exercises the review pane in a real browser, with the shared layout store as the way in. Each
 * test starts with a freshly drawn pane 1280 pixels of room wide, opens items through the store
 * and then acts as a user would, by clicks and keys. The expectations cover focus, close guards,
 * Escape, Back, accepting a diff and opening sources. Most state lives in the module-level store,
 * so the cleanup has to empty it between tests.
 */
import { flushSync } from 'react-dom';
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { renderElement, undraw } from '#base/testing/renderElement.ts';
import { page, userEvent } from 'vitest/browser';
import { hideEscapeWhileComposing } from '#ui/environment/hideEscapeWhileComposing.ts';
import '#ui/styles/styles.css';
import { registerReviewCloseGuard } from '../layout/closeGuards.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { ReviewPane } from './ReviewPane.tsx';

const { openInReview, setActive } = useShellLayoutStore.getState();
const pane = page.getByRole('region', { name: 'Review panel' });
const tab = (name: string) => page.getByRole('tab', { name });

/**
 * The pane needs a router because some of its views link or navigate. `room` stands in for the
 * measured width that decides whether the pane sits beside the page or over it.
 */
function drawPane(room: number) {
  const router = createMemoryRouter([{ path: '*', element: <ReviewPane room={room} /> }]);
  renderElement(<RouterProvider router={router} />);
}

beforeEach(async () => {
  setActive(true);
  drawPane(1280);
});
// Unmount first, so that resetting the store doesn't render the pane once more. Items left in the
// store would otherwise appear in the next test.
afterEach(() => {
  undraw();
  useShellLayoutStore.setState({ reviewItems: [], reviewActiveId: undefined, reviewOpen: false });
});

/**
 * The kind and the key together form the item's id, so `diff('Two')` is guarded as `diff:Two`
 * below.
 */
const diff = (key: string) => ({ kind: 'diff', key, title: key, before: 'a', after: 'b' }) as const;

test('an item with unsaved work is left only if its guard agrees', async () => {
  openInReview(diff('One'));
  openInReview(diff('Two'));
  const guard = vi.fn(() => false);
  const removeGuard = registerReviewCloseGuard('diff:Two', guard);

  await tab('One').click();
  expect(guard).toHaveBeenCalledOnce();
  await expect.element(tab('Two')).toHaveAttribute('aria-selected', 'true');
  // The guard still answers false, so neither closing the tab nor closing the whole pane may
  // remove Two.
  await page.getByRole('button', { name: 'Close Two' }).click();
  await page.getByRole('button', { name: 'Close review panel' }).click();
  await expect.element(tab('Two')).toBeVisible();

  guard.mockReturnValue(true);
  await page.getByRole('button', { name: 'Close Two' }).click();
  await expect.element(tab('One')).toHaveAttribute('aria-selected', 'true');
  // Two was at index 1 and only One remains, so no tab has that index and the focus goes to the
  // last one.
  await expect.element(tab('One')).toHaveFocus();
  await page.getByRole('button', { name: 'Close One' }).click();
  await expect.element(pane).not.toBeInTheDocument();
  removeGuard();
});

test('only an item that the user has opened gets the focus, and closing the pane returns it', async () => {
  const opener = document.body.appendChild(document.createElement('button'));
  onTestFinished(() => opener.remove());
  opener.textContent = 'Open';
  opener.addEventListener('click', () => openInReview(diff('One')));
  await userEvent.click(opener);
  await expect.element(tab('One')).toHaveFocus();
  // Users of a mouse see no outline.
  expect(tab('One').element().matches(':focus-visible')).toBe(false);
  // Put the focus back by hand, so that the next lines can show that a background item leaves it
  // alone.
  opener.focus();
  openInReview(diff('Two'), { background: true });
  await expect.element(tab('Two')).toBeVisible();
  expect(document.activeElement).toBe(opener);
  await page.getByRole('button', { name: 'Close review panel' }).click();
  // Poll, because the focus returns in an effect that runs after the pane has been removed.
  await expect.poll(() => document.activeElement).toBe(opener);
});

test('arrow keys move between the tabs, and Delete closes the focused tab', async () => {
  for (const key of ['One', 'Two', 'Three']) openInReview(diff(key));
  await tab('Three').click();
  // Tabs are activated manually, so this moves the focus to Two while Three stays selected.
  await userEvent.keyboard('{ArrowLeft}');
  await expect.element(tab('Two')).toHaveFocus();
  await userEvent.keyboard('{Delete}');
  await expect.element(tab('Two')).not.toBeInTheDocument();
  // Three has moved up to index 1, the place of the closed tab, and so takes the focus.
  await expect.element(tab('Three')).toHaveFocus();
  // The close buttons lie in a grid beside the tab list, not inside it, so the list contains
  // nothing but tabs.
  expect(page.getByRole('tablist').getByRole('button').elements()).toEqual([]);
});

test('Escape closes the pane only if it covers the page, and not while the user composes text', async () => {
  openInReview(diff('One'));
  await expect.element(pane).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(pane).toBeVisible();
  // The second argument makes the pane float. Waiting for the resize handle to go confirms that
  // the new layout has been drawn.
  setActive(true, true);
  await expect.element(page.getByRole('separator')).not.toBeInTheDocument();
  hideEscapeWhileComposing();
  const press = { key: 'Escape', isComposing: true, bubbles: true };
  // Flush synchronously, so that a pane closed by mistake would already be gone at the next check.
  flushSync(() => document.body.dispatchEvent(new KeyboardEvent('keydown', press)));
  await expect.element(pane).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(pane).not.toBeInTheDocument();
});

test('Back closes a pane that covers the page', async () => {
  // OpenPane floats if the room is below 480 pixels plus the smallest pane width, so 700 covers
  // the page as long as that width is above 220.
  drawPane(700);
  openInReview(diff('One'));
  await expect.element(pane).toBeVisible();
  // A memory router doesn't touch the browser history, so the event has to be sent by hand.
  window.dispatchEvent(new PopStateEvent('popstate'));
  await expect.element(pane).not.toBeInTheDocument();
});

test('after an error, changes can be accepted again, but after a success only once', async () => {
  // The first call fails and later ones succeed, so two clicks must lead to exactly two calls.
  const onAccept = vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValue(undefined);
  openInReview({ ...diff('One'), onAccept });
  const accept = page.getByRole('button', { name: 'Accept changes' });
  await accept.click();
  await accept.click();
  await expect.element(page.getByText('Changes accepted')).toBeVisible();
  await expect.element(accept).not.toBeInTheDocument();
  expect(onAccept).toHaveBeenCalledTimes(2);

  // The same key with a different text is a new change, so it can be accepted although the
  // previous one is done.
  openInReview({ ...diff('One'), after: 'c', onAccept });
  await expect.element(accept).toBeEnabled();
});

test('a web source can be opened only if its URL is a web page', async () => {
  const opened = vi.spyOn(window, 'open').mockReturnValue(null);
  // Both references share this source, so only the URL decides which of them becomes a button.
  const source = { source: 'open_web', external_id: '', content: 'Tides' } as const;
  openInReview({
    kind: 'sources',
    key: 'answer',
    title: 'Sources',
    references: [
      { ...source, title: 'Page', url: 'https://example.org/' },
      { ...source, title: 'Script', url: 'javascript:alert(1)' },
    ],
  });
  await page.getByRole('button', { name: 'Source 1: Page' }).click();
  expect(opened).toHaveBeenCalledWith('https://example.org/', '_blank', 'noopener,noreferrer');
  await expect.element(page.getByText('Script')).toBeVisible();
  await expect.element(page.getByRole('button', { name: /Script/ })).not.toBeInTheDocument();
});
