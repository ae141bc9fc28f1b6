/*
 * Runs the navigation functions against a real browser history. `Page` matches every path and
 * copies the current one into `shown`, which the test polls because navigation finishes
 * asynchronously.
 */
import { useLayoutEffect } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { createBrowserRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { goBackTo, navigateThrough, openAppPath, useCurrentPath } from './navigation.ts';

const testPage = location.href;
let shown = '';

function Page() {
  const path = useCurrentPath();
  useLayoutEffect(() => {
    shown = path;
  });
  return null;
}

const root = createRoot(document.createElement('div'));

beforeAll(() => {
  // This has to come before the router is created, because the router reads its first location
  // from the address. The null state makes it count history entries from 0.
  history.replaceState(null, '', '/start');
  const router = navigateThrough(createBrowserRouter([{ path: '*', element: <Page /> }]));
  flushSync(() => root.render(<RouterProvider router={router} />));
});

afterAll(() => {
  root.unmount();
  history.replaceState(null, '', testPage);
});

test('goes back to the previous page of the application, or else to the fallback', async () => {
  // At index 0 there is nothing to go back to, so `/home` replaces `/start` and the index stays 0.
  // The two pages opened next get 1 and 2, and the second `goBackTo` therefore returns to `/list`.
  goBackTo('/home');
  await expect.poll(() => shown).toBe('/home');
  openAppPath('/list/?sort=new');
  await expect.poll(() => shown).toBe('/list');
  openAppPath('/list/5');
  await expect.poll(() => shown).toBe('/list/5');
  goBackTo('/home');
  await expect.poll(() => shown).toBe('/list');
  expect(location.search).toBe('?sort=new');
});
