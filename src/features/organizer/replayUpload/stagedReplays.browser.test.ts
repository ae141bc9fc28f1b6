/*
 * Stores small text blobs as chunks, stages them into parts and reads the parts back. Each test
 * has its own upload id, so neither finds the pieces of the other.
 */
import { expect, test, vi } from 'vitest';
import { uploadAllParts } from './sendReplayParts.ts';
import { putReplayChunk, stagedReplayParts, stageReplayPart } from './stagedReplays.ts';

const manifest = {
  replayUploadId: 'storm',
  ownerUserId: 1,
  conferenceId: 1,
  sessionId: 1,
  broadcastId: 1,
  filename: 'storm.webm',
  mimeType: 'video/webm',
  startedAtMs: 0,
  durationMs: 1,
  recommendedPartSize: 5,
  nextChunkSequence: 13,
  nextPartNumber: 1,
};

test('joins the chunks that have gathered without a network into several parts, in the order of recording', async () => {
  // The sequences pass from 9 to 10 on purpose: as text, the key `storm:10` sorts before
  // `storm:9`, so only a numeric sort keeps the order.
  const filmed = { 9: 'one', 10: 'two', 11: 'six', 12: 'ten' };
  for (const [sequence, text] of Object.entries(filmed))
    await putReplayChunk('storm', Number(sequence), new Blob([text]));

  const stage = (nextPartNumber: number, leastBytes: number) =>
    stageReplayPart({ ...manifest, nextPartNumber }, leastBytes);
  expect(await stage(1, 5)).toBe(true);
  await putReplayChunk('storm', 13, new Blob(['end']));
  expect(await stage(2, 5)).toBe(true);
  // The 3 bytes of `end` are fewer than 5, so its chunk stays stored until the next call asks for
  // only 1.
  expect(await stage(3, 5)).toBe(false);
  expect(await stage(3, 1)).toBe(true);
  const parts = await stagedReplayParts('storm');
  expect(await Promise.all(parts.map(({ blob }) => blob.text()))).toEqual([
    'onetwo',
    'sixten',
    'end',
  ]);
});

test('creates no video if the broadcast was left before its first picture', async () => {
  await putReplayChunk('calm', 1, new Blob(['.']));
  const save = vi.fn(async () => {});
  await uploadAllParts({ ...manifest, replayUploadId: 'calm' }, save);
  expect(save).not.toHaveBeenCalled();
  expect(await stagedReplayParts('calm')).toEqual([]);
});
