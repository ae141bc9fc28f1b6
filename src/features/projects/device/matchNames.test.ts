import { expect, test } from 'vitest';
import { matchNames } from './matchNames.ts';

const about = { sha256: '', sizeBytes: 1, modifiedAt: 0 };

/** Matches the names in a folder with one file and in a project that has one file in the cloud. */
async function match(mine: string, theirs: string, { isLarge = false, isThere = true } = {}) {
  const { scan, skipped } = await matchNames({
    scan: {
      files: isLarge ? [] : [{ path: mine, ...about }],
      tooLarge: isLarge ? [mine] : [],
      truncated: false,
    },
    cloud: [theirs],
    known: new Set([theirs]),
    isIgnored: () => false,
    wasIgnored: () => false,
    exists: async () => isThere,
  });
  return [...scan.files.map(({ path }) => path), ...[...skipped].map((path) => `not ${path}`)];
}

test('uses the name from the cloud if the disk writes accents or folder names differently', async () => {
  expect(await match('Notes/re\u0301sume\u0301', 'notes/r\u00E9sum\u00E9')).toEqual([
    'notes/r\u00E9sum\u00E9',
  ]);
  expect(await match('NOTES/film', 'notes/film', { isLarge: true })).toEqual(['not notes/film']);
  expect(await match('Notes/plan', 'notes/plan', { isThere: false })).toEqual(['Notes/plan']);
  // The user has changed the case of the file name, and other members should see this.
  expect(await match('notes/Plan', 'notes/plan')).toEqual(['notes/Plan']);
  expect(await match('other', 'left out')).toEqual(['other', 'not left out']);
});
