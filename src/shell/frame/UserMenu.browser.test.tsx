import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page, userEvent } from 'vitest/browser';
import { firstTexts, setLanguage } from '#i18n/languages.ts';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import '#ui/styles/styles.css';
import { CommandScopeProvider } from '../commands/CommandScopeProvider.tsx';
import { UserMenu } from './UserMenu.tsx';

let path = () => '';

beforeAll(DropdownMenu.preload);

beforeEach(async () => {
  await firstTexts;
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

test('the keys of a menu reach an item, and Escape gives the focus back', async () => {
  await account.click();
  await userEvent.keyboard('{ArrowUp}');
  await expect.element(menu.getByRole('menuitem', { name: 'Sign out' })).toHaveFocus();
  await userEvent.keyboard('{ArrowDown}');
  await expect.element(menu.getByRole('menuitem', { name: 'Settings' }).first()).toHaveFocus();
  await userEvent.keyboard('{End}');
  await expect.element(menu.getByRole('menuitem', { name: 'Sign out' })).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  await expect.element(menu).not.toBeInTheDocument();
  await expect.element(account).toHaveFocus();

  await userEvent.keyboard('{Enter}{Enter}');
  await expect.poll(path).toBe('/settings');
});

test('the keys reach the languages too', async () => {
  onTestFinished(() => setLanguage('en'));
  await account.click();
  await userEvent.keyboard('l');
  await expect.element(menu.getByRole('menuitem', { name: /^Language/ })).toHaveFocus();
  await userEvent.keyboard('{ArrowRight}f');
  await expect.element(page.getByRole('menuitemradio', { name: 'Français' })).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('button', { name: 'Réglages personnels' })).toHaveFocus();
});

test('the menu stays for a pointer that comes back at once, and leaves with one that does not', async () => {
  onTestFinished(() => void vi.useRealTimers());
  await account.click();
  await menu.hover();
  // However long a busy machine takes to move the pointer.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await account.hover();
  await menu.hover();
  vi.advanceTimersByTime(200);
  await expect.element(menu).toBeVisible();
  await page.elementLocator(document.body).hover({ position: { x: 5, y: 5 } });
  vi.advanceTimersByTime(200);
  await expect.element(menu).not.toBeInTheDocument();
});
