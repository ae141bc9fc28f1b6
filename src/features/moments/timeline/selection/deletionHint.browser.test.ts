/*
 * Checks that the deletion warning mentions the recordings folder only once a desktop shell is
 * installed, so the first expectation must run before the installation.
 */
import { expect, test } from 'vitest';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { deletionHint } from './deletionHint.ts';

test('says that copies in the user’s own folder are deleted too, only where there is such a folder', async () => {
  expect(deletionHint([])).not.toContain('recordings folder');
  installDesktopShell();
  expect(deletionHint([])).toContain('recordings folder on this computer are deleted too');
});
