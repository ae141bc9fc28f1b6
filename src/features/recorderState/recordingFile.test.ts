/*
 * Checks how a recording's MIME type decides its file extension and whether it counts as AAC, and
 * how its file name gets a local time.
 */
import { expect, test } from 'vitest';
import { extensionForMime } from '#features/microphone/audio/fileNames.ts';
import { isIOSNativeAudioMime, recordingFileName } from './recordingFile.ts';

// In MP4 the codecs decide: one entry that starts with mp4a is enough, even behind opus in a
// quoted list, while a bare audio/mp4 doesn't count as AAC.
test.each([
  ['audio/mp4;codecs=mp4a.40.2', 'm4a', true],
  ['audio/mp4; codecs="opus, mp4a.40.2"', 'm4a', true],
  ['audio/mp4;codecs=opus', 'm4a', false],
  ['audio/mp4', 'm4a', false],
  [' AUDIO/AAC ', 'm4a', true],
  ['audio/webm;codecs=opus', 'webm', false],
  ['audio/mpeg', 'mp3', false],
  ['', 'webm', false],
])(
  'a recording in "%s" is called .%s, and plays everywhere: %s',
  (type, extension, playsAnywhere) => {
    expect(extensionForMime(type)).toBe(extension);
    expect(isIOSNativeAudioMime(type)).toBe(playsAnywhere);
  },
);

test('a file bears the time of where its recording began, as far as this device knows the place', () => {
  const time = new Date('2026-03-14T18:05:07Z');
  // Tokyo is nine hours ahead of UTC, so 18:05:07 becomes 03:05:07 on the next day.
  expect(recordingFileName(time, { timeZone: 'Asia/Tokyo' })).toMatch(/-20260315-030507$/);
  expect(recordingFileName(time, { timeZone: 'Etc/Nowhere' })).toBe(recordingFileName(time));
});

test('what goes on after the clocks were set back has its place behind the beginning', () => {
  // Paris leaves summer time at 01:00 UTC, between the two times.
  const identity = { occurredAt: '2026-10-25T00:50:00Z', timeZone: 'Europe/Paris' };
  const names = [identity.occurredAt, '2026-10-25T01:10:30Z'].map((time) =>
    recordingFileName(new Date(time), identity),
  );
  expect(names).toEqual([
    expect.stringMatching(/-20261025-025000$/),
    expect.stringMatching(/-20261025-031030$/),
  ]);
});
