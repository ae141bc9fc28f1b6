/*
 * Tests the workspace variant of the user menu in a browser: moving through it by keyboard,
 * changing the language, and closing it when the pointer leaves. Each test gets a new memory
 * router whose only route matches every path, so choosing an entry changes the path but keeps the
 * menu's button on the page. Elements are found by their English names, so each test must start in
 * English.
 */
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page, userEvent } from 'vitest/browser';
import { setLanguage } from '#i18n/languages.ts';
import '#ui/styles/styles.css';
import { CommandScopeProvider } from '../commands/CommandScopeProvider.tsx';
import { UserMenu } from './UserMenu.tsx';

/**
 * Replaced before each test, so that it reads the path of that test's own router.
 */
let path = () => '';

beforeEach(async () => {
  const menuInFrame = (
    <CommandScopeProvider>
      <UserMenu workspace />
    </CommandScopeProvider>
  );
  const router = createMemoryRouter([{ path: '*', element: menuInFrame }]);
  path = () => router.state.location.pathname;
  renderElement(
    <div style={{ paddingTop: 600 }}>
      <RouterProvider router={router} />
    </div>,
  );
});

const account = page.getByRole('button', { name: 'Personal settings' });
const menu = page.getByRole('menu');

test('arrow keys move through the menu, and Escape returns the focus to the button', async () => {
  await account.click();
  await userEvent.keyboard('{ArrowUp}');
  await expect.element(menu.getByRole('menuitem', { name: 'Sign out' })).toHaveFocus();
  // The menu loops, so ArrowDown on the last entry leads to the first.
  await userEvent.keyboard('{ArrowDown}');
  await expect.element(menu.getByRole('menuitem', { name: 'Settings' }).first()).toHaveFocus();
  await userEvent.keyboard('{End}');
  await expect.element(menu.getByRole('menuitem', { name: 'Sign out' })).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  await expect.element(menu).not.toBeInTheDocument();
  await expect.element(account).toHaveFocus();

  // The first Enter opens the menu from the focused button and puts the focus on the first entry,
  // and the second Enter chooses it.
  await userEvent.keyboard('{Enter}{Enter}');
  await expect.poll(path).toBe('/settings');
});

test('the language can be changed by keyboard', async () => {
  // Registered before the change, so that English returns even if an assertion fails.
  onTestFinished(() => setLanguage('en'));
  await account.click();
  // A typed letter moves the focus to an entry that begins with it. Below, ArrowRight opens the
  // submenu and `f` finds the French entry in the same way.
  await userEvent.keyboard('l');
  await expect.element(menu.getByRole('menuitem', { name: /^Language/ })).toHaveFocus();
  await userEvent.keyboard('{ArrowRight}f');
  await expect.element(page.getByRole('menuitemradio', { name: 'Français' })).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('button', { name: 'Réglages personnels' })).toHaveFocus();
});

test('stays open if the pointer returns at once, and otherwise closes', async () => {
  onTestFinished(() => void vi.useRealTimers());
  await account.click();
  await menu.hover();
  // Use fake timers, because a busy machine may take too long to move the pointer.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await account.hover();
  await menu.hover();
  // This is longer than the 150 ms after which the menu closes, so a timer that wasn't cancelled
  // would have fired.
  vi.advanceTimersByTime(200);
  await expect.element(menu).toBeVisible();
  // The pointer now rests outside both the menu and the button, so nothing cancels the timer.
  await page.elementLocator(document.body).hover({ position: { x: 5, y: 5 } });
  vi.advanceTimersByTime(200);
  await expect.element(menu).not.toBeInTheDocument();
});
