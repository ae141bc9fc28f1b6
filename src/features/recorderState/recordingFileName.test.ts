import { expect, test } from 'vitest';
import { recordingFileName } from './recordingFileName.ts';

test('a file bears the time of where its recording began, as far as this device knows the place', () => {
  const time = new Date('2026-03-14T18:05:07Z');
  expect(recordingFileName(time, { timeZone: 'Asia/Tokyo' })).toMatch(/-20260315-030507$/);
  expect(recordingFileName(time, { timeZone: 'Etc/Nowhere' })).toBe(recordingFileName(time));
});

test('what goes on after the clocks were set back has its place behind the beginning', () => {
  const identity = { occurredAt: '2026-10-25T00:50:00Z', timeZone: 'Europe/Paris' };
  const names = [identity.occurredAt, '2026-10-25T01:10:30Z'].map((time) =>
    recordingFileName(new Date(time), identity),
  );
  expect(names).toEqual([
    expect.stringMatching(/-20261025-025000$/),
    expect.stringMatching(/-20261025-031030$/),
  ]);
});
