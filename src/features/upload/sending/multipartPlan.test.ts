import { expect, test } from 'vitest';
import { buildRecordingMultipartPlan } from './multipartPlan.ts';

const mebibyte = 1024 * 1024;
const fileOf = (size: number, type = 'audio/webm;codecs=opus') =>
  ({ name: 'talk.webm', type, size, lastModified: Date.parse('2026-03-05T10:00:00Z') }) as File;

const copy = {
  recoveryId: 'copy',
  ownerId: 7,
  file: fileOf(20 * mebibyte),
  durationSec: 90,
  realtimeFinalized: true,
  momentId: 5,
  fallbackMoment: undefined,
};

test('a long copy is cut into parts without a gap, for the moment that it belongs to', () => {
  const { manifest, parts } = buildRecordingMultipartPlan(copy, 'local');
  expect(parts.map(({ sizeBytes }) => sizeBytes / mebibyte)).toEqual([8, 8, 4]);
  expect(manifest).toMatchObject({
    mimeType: 'audio/webm',
    startedAt: '2026-03-05T10:00:00.000Z',
    multipartPartCount: 3,
    target: { momentId: 5, realtimeFinalized: true },
  });
});

test.each([
  ['nothing recorded', { file: fileOf(0) }],
  ['more than can be sent', { file: fileOf(2049 * mebibyte) }],
  ['longer than a day', { durationSec: 24 * 3600 + 1 }],
  ['a kind that cannot be cut', { file: fileOf(9, 'audio/ogg') }],
  ['no place to go', { momentId: undefined }],
])('%s is refused before anything is stored', (_, change) => {
  expect(() => buildRecordingMultipartPlan({ ...copy, ...change }, 'local')).toThrow();
});
