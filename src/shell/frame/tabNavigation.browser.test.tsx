/*
 * Runs the hook for changing tabs in a real router and browser history. `Page` hands the newest
 * function and path out to the test through module variables, and the single test then goes
 * through several changes in order, each starting from the path that the last one left.
 */
import { useLayoutEffect } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { createBrowserRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { writeRecorder } from '#features/recorderState/recorderStore.ts';
import { navigateThrough, useCurrentPath } from '#routing/navigation.ts';
import { onTabNavigation, useTabNavigation, type TabChange } from './tabNavigation.ts';

const testPage = location.href;
let goToTab: ReturnType<typeof useTabNavigation>;
let shown = '';

function Page() {
  const tabNavigation = useTabNavigation();
  const path = useCurrentPath();
  // Without a dependency list this runs after each render, so `goToTab` always knows the present
  // path. Layout effects are also finished when a synchronous render returns.
  useLayoutEffect(() => {
    goToTab = tabNavigation;
    shown = path;
  });
  return null;
}

const root = createRoot(document.createElement('div'));

beforeAll(() => {
  // Must come before the router is created, because the router reads the address at that moment.
  history.replaceState(null, '', '/start');
  const router = navigateThrough(createBrowserRouter([{ path: '*', element: <Page /> }]));
  flushSync(() => root.render(<RouterProvider router={router} />));
});

afterAll(() => {
  root.unmount();
  history.replaceState(null, '', testPage);
});

test('reports a change of tabs, adds no entry to the history, and renders at once during a recording', () => {
  const changes: TabChange[] = [];
  const stop = onTabNavigation((change) => changes.push(change));
  const before = history.length;
  const from = shown;
  // Opens the tab that is already open, which returns early and reports nothing.
  void goToTab(from);
  writeRecorder({ phase: 'recording' });
  void goToTab('/timeline?filter=1');
  // No waiting here: the recording phase makes the navigation synchronous. The path has no query,
  // although the reported change below keeps it.
  expect(shown).toBe('/timeline');
  stop();
  void goToTab('/chat', { flushSync: true });
  // Neither the first call nor the one after `stop()` appears.
  expect(changes).toEqual([{ from, to: '/timeline?filter=1' }]);
  expect(history.length).toBe(before);
});
