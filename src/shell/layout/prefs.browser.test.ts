/*
 * Runs the layout store together with localStorage, to check what a change writes and what it
 * leaves alone.
 */
import { expect, test } from 'vitest';
import { loadShellLayoutPrefs } from './prefs.ts';
import { useShellLayoutStore } from './shellLayoutStore.ts';

test('stores the layout, but not the open items', () => {
  const layout = useShellLayoutStore.getState();
  layout.setSidebarWidth(301.4);
  layout.openInReview({ kind: 'moment', momentId: 1, title: 'Stand-up' });
  // "growth" is hidden by default, so this toggle shows it and leaves only "knowledge" in the
  // stored list.
  layout.toggleNav('growth');

  expect(localStorage.getItem('vorlane.shell.v1')).toBe(
    '{"sidebarWidth":301,"sidebarCollapsed":false,"reviewWidth":440,"reviewOpen":true,"expandedProjects":[],"projectFileViews":[],"collapsedSections":[],"hiddenNav":["knowledge"]}',
  );
  expect(useShellLayoutStore.getState()).toMatchObject(loadShellLayoutPrefs());
  localStorage.clear();
});

test('stores only its own change, and keeps what another tab has stored', () => {
  localStorage.setItem('vorlane.shell.v1', '{"hiddenNav":[]}');
  // The store in memory still hides "knowledge" here, but the write merges the width into the
  // stored record.
  useShellLayoutStore.getState().setSidebarWidth(280);
  expect(loadShellLayoutPrefs()).toMatchObject({ sidebarWidth: 280, hiddenNav: [] });
  localStorage.clear();
});
