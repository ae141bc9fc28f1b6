/*
 * Checks which change a sync plans for a file when the folder, the cloud and the baseline differ.
 * `compare` builds these three sides for one path and turns the plan into a short phrase, so that
 * the expected results can be written as text. The last test calls `compareSnapshot` itself
 * because it needs two paths.
 */
import { expect, test } from 'vitest';
import { compareSnapshot } from './compareSnapshot.ts';

/**
 * The version id is derived from the hash, so the same text has the same version in the cloud and
 * in the baseline, as "1" and "v1".
 */
const cloudFile = (path: string, sha256: string) => ({
  path,
  version_id: `v${sha256}`,
  sha256,
  size_bytes: 1,
  device_name: '',
});

/**
 * Plans the sync of one file "a". The first arguments are its contents in the folder, in the cloud and in the baseline.
 * An empty text means that there is no file.
 */
function compare(
  here: string,
  cloud: string,
  known: string,
  { truncated = false, skipped = [] as string[], isRestored = false } = {},
) {
  const about = { sizeBytes: 1, modifiedAt: 0 };
  const { agreed, uploads, cloudDeletions, downloads, localDeletions } = compareSnapshot({
    scan: {
      files: here ? [{ path: 'a', sha256: here, ...about }] : [],
      tooLarge: [],
      truncated,
    },
    cloud: new Map(cloud ? [['a', cloudFile('a', cloud)]] : []),
    baseline: new Map(known ? [['a', { versionId: `v${known}`, sha256: known }]] : []),
    skipped: new Set(skipped),
    isRestored,
  });
  // One path leads to at most one change, so the result is a single phrase, or an empty text if
  // nothing is to be done.
  return [
    ...agreed.map(({ file }) => `agree on ${file?.version_id ?? 'nothing'}`),
    ...uploads.map(
      ({ base, keepAsCopy }) =>
        `upload over ${base || 'nothing'}${keepAsCopy ? ', keep the other as a copy' : ''}`,
    ),
    ...cloudDeletions.map(({ base }) => `delete ${base} there`),
    ...downloads.map(
      ({ expectedLocalSha256, keepAsCopy }) =>
        `download over ${expectedLocalSha256 || 'nothing'}${keepAsCopy ? ', keep the other as a copy' : ''}`,
    ),
    ...localDeletions.map((order) => `delete ${order.expectedLocalSha256} here`),
  ].join();
}

test.each([
  ['1', '1', '1', ''],
  ['2', '2', '1', 'agree on v2'],
  ['', '', '1', 'agree on nothing'],
  ['2', '1', '1', 'upload over v1'],
  ['', '1', '1', 'delete v1 there'],
  ['1', '2', '1', 'download over 1'],
  ['1', '', '1', 'delete 1 here'],
  ['3', '2', '1', 'upload over v2, keep the other as a copy'],
  ['3', '2', '', 'download over 3, keep the other as a copy'],
  ['', '2', '1', 'download over nothing'],
  ['2', '', '1', 'upload over nothing'],
])(
  'with "%s" in the folder, "%s" in the cloud and "%s" in the baseline: %s',
  (here, cloud, known, plan) => {
    expect(compare(here, cloud, known)).toBe(plan);
  },
);

test('neither deletes nor forgets a file that the scan has not read', () => {
  // The file may lie in the part that was not scanned, so its absence does not count as a
  // deletion.
  expect(compare('', '1', '1', { truncated: true })).toBe('');
  expect(compare('', '', '1', { truncated: true })).toBe('');
  // The download expects the baseline's hash, because the file may still be there unseen.
  expect(compare('', '2', '1', { truncated: true })).toBe('download over 1');
  expect(compare('', '1', '1', { skipped: ['a'] })).toBe('');
});

test('keeps the name for the version in the folder if the cloud has returned to an earlier state', () => {
  // Without `isRestored`, the same three sides give "download over 3", and the cloud's version
  // keeps the name.
  expect(compare('3', '2', '', { isRestored: true })).toBe(
    'upload over v2, keep the other as a copy',
  );
});

test('keeps a text if each side has deleted a different copy of it', () => {
  // Each path is unchanged on one side and gone on the other. Taken alone, both would be deleted,
  // and text "1" would be lost. The second planning therefore treats "mine" as changed and uploads
  // it.
  const entry = { versionId: 'v1', sha256: '1' };
  const { uploads, localDeletions } = compareSnapshot({
    scan: {
      files: [{ path: 'mine', sha256: '1', sizeBytes: 1, modifiedAt: 0 }],
      tooLarge: [],
      truncated: false,
    },
    cloud: new Map([['theirs', cloudFile('theirs', '1')]]),
    baseline: new Map([
      ['mine', entry],
      ['theirs', entry],
    ]),
  });
  expect(localDeletions).toEqual([]);
  expect(uploads.map(({ file }) => file.path)).toEqual(['mine']);
});
