/*
 * Checks that `joinAudio` closes the hole in a recording: the three sounds must end up evenly
 * spaced, at 0, 2 and 4.
 */
import { WebMOutputFormat } from 'mediabunny';
import { expect, test } from 'vitest';
import { joinAudio } from './joinAudio.ts';
import { recordingWith, soundsIn } from './testAudio.ts';

test('what follows a sleep of the device is heard right after what was said before', async () => {
  const recorded = await recordingWith([1, 2, 3], new WebMOutputFormat(), 0, 150);
  expect(await soundsIn(await joinAudio([recorded], 'audio/webm'))).toEqual([
    [1, 0],
    [2, 2],
    [3, 4],
  ]);
});
