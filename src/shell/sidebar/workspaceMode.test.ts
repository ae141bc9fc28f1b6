/*
 * Fixes which side each path belongs to, above all for lookalikes: "/chat/settings" lies below
 * "/chat" but has no side, which holds only while workspaceModeOf tests the settings first.
 */
import { expect, test } from 'vitest';
import { workspaceModeOf } from './workspaceMode.ts';

test.each([
  ['/', 'record'],
  ['/timeline', 'record'],
  ['/moments/7', 'record'],
  ['/chat', 'work'],
  ['/chat/abc', 'work'],
  ['/chat/settings', undefined],
  ['/chat/settings/skills', undefined],
  ['/projects', 'work'],
  ['/projects/p/files', 'work'],
  ['/project-invitations/t', undefined],
  ['/profile', undefined],
])('the path %s belongs to the side "%s"', (path, mode) => {
  expect(workspaceModeOf(path)).toBe(mode);
});
