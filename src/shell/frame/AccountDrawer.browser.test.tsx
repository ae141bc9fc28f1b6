/*
 * Opens the account drawer in a real browser page and checks its growth line, its navigation and a
 * cancelled sign-out. RecordingHome prints the current path and router state, so a test can read
 * from the page where an entry led. openDrawer mounts a new memory router for each test, whose
 * single route matches every path, while the auth store is shared by the whole module.
 */
import { useState } from 'react';
import { createMemoryRouter, useLocation } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page } from 'vitest/browser';
import type { AccountGrowth } from '#features/growth/accountGrowth.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import '#ui/styles/styles.css';
import { CommandScopeProvider } from '../commands/CommandScopeProvider.tsx';
import { AccountDrawer } from './AccountDrawer.tsx';

function RecordingHome({ growth }: { growth?: AccountGrowth }) {
  const [open, setOpen] = useState(true);
  const { pathname, state } = useLocation();
  return (
    <CommandScopeProvider>
      <p>{`${pathname} ${JSON.stringify(state)}`}</p>
      <AccountDrawer open={open} onClose={() => setOpen(false)} growth={growth} />
    </CommandScopeProvider>
  );
}

function openDrawer(growth?: AccountGrowth) {
  const router = createMemoryRouter([{ path: '*', element: <RecordingHome growth={growth} /> }]);
  renderElement(<RouterProvider router={router} />);
}

/**
 * A locator is resolved at each use, so this constant can be defined before any drawer exists.
 */
const drawer = page.getByRole('dialog');

// The second case has no nextLevelXp, so a translated text follows the last dot. The expected line
// stops before it and doesn't depend on its wording.
test.each([
  [{ level: 3, progress: 40, totalXp: 1250, nextLevelXp: 2000 }, 'Lv3 · 1250 / 2000 XP'],
  [{ level: 9, progress: 100, totalXp: 9000 }, 'Lv9 · 9000 XP · '],
])("shows the user's level and points: %o", async (growth, line) => {
  openDrawer(growth);
  await expect.element(drawer).toHaveTextContent(line);
});

test('closes when an entry is chosen, and keeps the frame around a conference page', async () => {
  openDrawer();
  await drawer.getByRole('button', { name: 'My events' }).click();
  await expect.element(page.getByText('/meetings/manage {"inApp":true}')).toBeVisible();
  await expect.element(drawer).not.toBeInTheDocument();
});

test('stays open if the user cancels the sign-out', async () => {
  // Starts signed in, so that the last check can tell a cancelled sign-out from a completed one.
  useAuthStore.setState({ authed: true });
  openDrawer();
  await drawer.getByRole('button', { name: 'Sign out' }).click();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await expect.element(drawer.getByText('Settings')).toBeVisible();
  expect(useAuthStore.getState().authed).toBe(true);
});
