/*
 * Writes a recording with gaps into a temporary folder, joins that single file, and reads the
 * sounds back from the result.
 */
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { WebMOutputFormat } from 'mediabunny';
import { expect, onTestFinished, test } from 'vitest';
import { joinAudio } from './joinAudio.ts';
import { recordingWith, soundsIn } from './testAudio.ts';

test('removes the gap that a device leaves in a recording while it is asleep', async () => {
  const recorded = await recordingWith([1, 2, 3], new WebMOutputFormat(), 0, 150);
  const folder = await mkdtemp(join(tmpdir(), 'vorlane-sound-'));
  // Registered before anything is written, so that the folder is removed even if a later step
  // fails.
  onTestFinished(() => rm(folder, { recursive: true }));
  const [from, to] = [join(folder, 'recorded'), join(folder, 'joined')];
  await writeFile(from, recorded);
  await joinAudio([from], 'audio/webm', to);
  // Each sound starts 2 after the one before, so no gap is left.
  expect(await soundsIn(await readFile(to))).toEqual([
    [1, 0],
    [2, 2],
    [3, 4],
  ]);
});
