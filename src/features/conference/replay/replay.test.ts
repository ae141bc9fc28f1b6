/*
 * Checks the functions behind the replay player without a browser or requests: finding a position
 * among files, writing times, choosing between sound and video, and merging addresses. `accessTo`
 * builds the records that the position and merge tests need.
 */
import { expect, test } from 'vitest';
import type { ConferenceReplayAccessRecord } from '#models/conferences/replayAccess.ts';
import { mergeReplayAccess } from './mergeReplayAccess.ts';
import { nextReplayMode } from './replayMode.ts';
import { formatReplayClock, locateReplayPosition, replayDuration } from './timeline.ts';

const inHours = (hours: number) => new Date(Date.now() + hours * 3_600_000).toISOString();

/**
 * `lengths` and `total` are in seconds and set separately, because the whole may be longer than
 * its files together. By default they agree: 60 + 0 + 40 = 100.
 */
const accessTo = (
  urls: string[],
  { lengths = [60, 0, 40], total = 100, hours = 1 } = {},
): ConferenceReplayAccessRecord => ({
  kind: 'video',
  duration_ms: total * 1000,
  expires_at: inHours(hours),
  parts: urls.map((playback_url, index) => ({
    part_number: index + 1,
    playback_url,
    duration_ms: lengths[index]! * 1000,
    size_bytes: 1,
  })),
});

const three = ['https://a/1', 'https://a/2', 'https://a/3'];

// Second 60 skips the empty file and begins the last one. Second 150 is limited to the end, 100 -
// 60 = 40. With a total of 120, second 110 gives 50, although the last file lasts only 40.
test.each([
  [60, 100, 2, 0],
  [99, 100, 2, 39],
  [150, 100, 2, 40],
  [110, 120, 2, 50],
  [-5, 100, 0, 0],
])(
  'finds second %d of a replay of %d seconds in part %d at second %d',
  (second, total, index, local) => {
    const access = accessTo(three, { total });
    expect(replayDuration(access)).toBe(total * 1000);
    expect(locateReplayPosition(access, second * 1000)).toMatchObject({
      index,
      localMs: local * 1000,
    });
  },
);

// Fractions are cut off, not rounded: 75.9 becomes 1:15.
test('writes times beyond an hour in minutes', () => {
  expect([0, 75.9, 3725].map(formatReplayClock)).toEqual(['0:00', '1:15', '62:05']);
});

test.each([
  [undefined, 'ready', 'partial', 'video'],
  [undefined, 'processing', 'processing', 'audio'],
  [undefined, undefined, 'processing', 'video'],
  [undefined, 'failed', 'deleted', undefined],
  ['audio', 'ready', 'ready', 'audio'],
  ['audio', 'deleted', 'ready', 'video'],
  ['video', 'ready', 'failed', 'audio'],
] as const)(
  'after mode %s, with sound %s and video %s, chooses %s',
  (shown, audio, video, next) => {
    expect(nextReplayMode(shown, audio, video)).toBe(next);
  },
);

test('keeps addresses in use if only their signatures change, and keeps the earlier expiry', () => {
  const used = accessTo(['https://a/1?s=1', 'https://a/2?s=1']);
  // The first file changes only its query and the second its host, while the third is new. Just
  // the first keeps its old address.
  const answered = accessTo(['https://a/1?s=2', 'https://b/2?s=2', 'https://a/3?s=2'], {
    hours: 2,
  });
  const merged = mergeReplayAccess(used, answered);
  expect(merged.parts.map(({ playback_url }) => playback_url)).toEqual([
    'https://a/1?s=1',
    'https://b/2?s=2',
    'https://a/3?s=2',
  ]);
  // The kept address works for one hour, so the merged record can't promise two.
  expect(merged.expires_at).toBe(used.expires_at);
  expect(mergeReplayAccess({ ...used, expires_at: inHours(-1) }, answered)).toBe(answered);
});
