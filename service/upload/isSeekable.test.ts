/*
 * Checks `isSeekable` with a seekable and an unseekable file for both WebM and MP4.
 */
import { readFile } from 'node:fs/promises';
import { Mp4OutputFormat } from 'mediabunny';
import { expect, test } from 'vitest';
import { isSeekable } from './isSeekable.ts';
import { recordingWith } from './testAudio.ts';

/**
 * Fragmented MP4 files contain an `mvex` box, which `isSeekable` looks for.
 */
const inFragments = new Mp4OutputFormat({ fastStart: 'fragmented' });
const heard = readFile(new URL('files/browser.webm', import.meta.url));

// The files in the table are promises, so the test awaits each one before the check.
test.each([
  ['WebM', 'audio/webm;codecs=opus', recordingWith([1]), true],
  ['WebM as a browser records it', 'audio/webm', heard, false],
  ['MP4', 'audio/mp4', recordingWith([1], new Mp4OutputFormat()), true],
  ['MP4 in fragments', 'audio/mp4', recordingWith([1], inFragments), false],
])('detects whether players can seek in %s', async (_, mimeType, file, isExpected) => {
  expect(isSeekable(Buffer.from(await file), mimeType)).toBe(isExpected);
});
