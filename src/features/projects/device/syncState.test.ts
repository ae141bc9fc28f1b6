/*
 * Checks that a stored sync state survives parsing and an empty update unchanged.
 */
import { expect, test } from 'vitest';
import { changeBaseline, parseSyncState } from './syncState.ts';

test('reads and writes the sync state of a folder as other versions have stored it', () => {
  const sha256 = 'a'.repeat(64);
  const stored = {
    version: 1,
    baseline: {
      'plan.md': { versionId: 'v1', sha256, revision: 3 },
      'open.docx': { versionId: 'elsewhere', sha256, revision: 3 },
    },
    sent: { 'list.md': { versionId: 'v2', sha256, revision: 2, askedSha256: '' } },
    lastSyncAt: 1_767_225_600_000,
    ignoreRules: ['*.log'],
  };
  // With no changes and a time of 0, `lastSyncAt` and the rules must stay as stored.
  expect(changeBaseline(parseSyncState(stored), [], 0)).toEqual(stored);
});
