/*
 * Compares the worker's hex hash of 20 MB, far above the one-megabyte limit for hashing in the
 * page, with Web Crypto's digest.
 */
import { expect, test } from 'vitest';
import { hashBlobSha256 } from './hashBlob.ts';

test('the hash of a long file, computed in a worker, is correct', async () => {
  const bytes = new Uint8Array(20_000_000).fill(7);
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', bytes));
  expect(await hashBlobSha256(new Blob([bytes]))).toBe(
    [...digest].map((byte) => byte.toString(16).padStart(2, '0')).join(''),
  );
});
