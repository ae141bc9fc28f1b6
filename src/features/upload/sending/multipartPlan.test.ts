/*
 * Checks how `buildRecordingMultipartPlan` divides a file by size, and that it throws for input it
 * can't plan.
 */
import { expect, test } from 'vitest';
import type { Copy } from '../copies/copy.ts';
import { buildRecordingMultipartPlan } from './multipartPlan.ts';

const mebibyte = 1024 * 1024;
/**
 * A plain object stands in for a file, so sizes above 2 GiB need no memory.
 */
const fileOf = (size: number, type = 'audio/webm;codecs=opus') =>
  ({ name: 'talk.webm', type, size }) as File;

const copy = { localId: 'local', durationMs: 90_000, target: { momentId: 5 } } as Copy;
const file = fileOf(20 * mebibyte);

test('divides a long file into parts without gaps', () => {
  const { parts, ...plan } = buildRecordingMultipartPlan(copy, file);
  // 20 MiB gives two parts of 8 MiB and a last one with the remaining 4.
  expect(parts.map(({ sizeBytes }) => sizeBytes / mebibyte)).toEqual([8, 8, 4]);
  expect(plan).toMatchObject({ mimeType: 'audio/webm', multipartPartCount: 3, phase: 'SEALED' });
});

// Each row spoils one property of the valid input above, such as a duration one second over 24
// hours.
test.each([
  ['an empty file', {}, fileOf(0)],
  ['a file above the size limit', {}, fileOf(2049 * mebibyte)],
  ['a recording of more than a day', { durationMs: (24 * 3600 + 1) * 1000 }, file],
  ['a format that cannot be divided', {}, fileOf(9, 'audio/ogg')],
  ['a recording without a target', { target: {} }, file],
])('refuses %s before anything is stored', (_, change, cut) => {
  expect(() => buildRecordingMultipartPlan({ ...copy, ...change }, cut)).toThrow();
});
