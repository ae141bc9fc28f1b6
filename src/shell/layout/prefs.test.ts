/*
 * Checks that any stored value, however malformed, is parsed into a complete set of preferences.
 */
import { expect, test } from 'vitest';
import { defaultShellLayoutPrefs, parseShellLayoutPrefs } from './prefs.ts';

// A number out of bounds moves to the nearest bound, so 900 becomes 360, but the text '300' is no
// number and gives the default of 260.
test.each([
  ['nothing', undefined, {}],
  ['a text', 'wide', {}],
  [
    'values of the wrong kind',
    { sidebarWidth: '300', reviewWidth: null, reviewOpen: 1, expandedProjects: 'a', hiddenNav: {} },
    {},
  ],
  [
    'widths out of bounds',
    { sidebarWidth: 900, reviewWidth: 10 },
    { sidebarWidth: 360, reviewWidth: 320 },
  ],
  ['a fraction of a pixel', { sidebarWidth: 250.6 }, { sidebarWidth: 251 }],
  ['an empty list of hidden entries', { hiddenNav: [] }, { hiddenNav: [] }],
  [
    'an entry that cannot be hidden',
    { hiddenNav: ['record', 'timeline'] },
    { hiddenNav: ['timeline'] },
  ],
  [
    'unknown sections',
    { collapsedSections: ['projects', 'recents', 'assistant'] },
    { collapsedSections: ['projects', 'assistant'] },
  ],
  ['ids that are no text', { projectFileViews: ['a', 7, 'b'] }, { projectFileViews: ['a', 'b'] }],
])('parses %s', (_, stored, expected) => {
  // Each row names only what differs from the defaults.
  expect(parseShellLayoutPrefs(stored)).toEqual({ ...defaultShellLayoutPrefs, ...expected });
});

test('keeps only the first fifty projects', () => {
  // The limit cuts the end of the list, so project-50 to project-59 are dropped.
  const expandedProjects = Array.from({ length: 60 }, (_, index) => `project-${index}`);
  expect(parseShellLayoutPrefs({ expandedProjects }).expandedProjects).toEqual(
    expandedProjects.slice(0, 50),
  );
});
