import { expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { playingStream } from '#features/microphone/sources/testSound.ts';
import { makeSeekable } from './makeSeekable.ts';

/** Records sound in pieces of one second, like a real recording. */
async function record(seconds: number, mimeType: string): Promise<Blob> {
  const recorder = new MediaRecorder(playingStream(), { mimeType });
  const pieces: Blob[] = [];
  const recorded = new Promise<Blob>((resolve) => {
    recorder.ondataavailable = ({ data }) => {
      pieces.push(data);
      if (pieces.length === seconds) resolve(new Blob(pieces, { type: recorder.mimeType }));
    };
  });
  recorder.start(1000);
  const file = await recorded;
  recorder.stop();
  return file;
}

async function lengthOf(file: Blob): Promise<number> {
  const audio = new Audio(URL.createObjectURL(file));
  await new Promise((resolve) => (audio.onloadedmetadata = resolve));
  return audio.duration;
}

/** Whether the header of a WebM file contains the duration. A browser may also find it out by reading the whole file. */
async function namesDuration(file: Blob): Promise<boolean> {
  const header = new Uint8Array(await file.slice(0, 500).arrayBuffer());
  return header.some((byte, at) => byte === 0x44 && header[at + 1] === 0x89);
}

test('adds the duration to a recording of this browser', async () => {
  // Browsers play no sound before the user has interacted with the page.
  await userEvent.click(document.body);
  const file = await record(2, 'audio/webm;codecs=opus');
  expect(await namesDuration(file)).toBe(false);
  const seekable = await makeSeekable(file);
  expect(await namesDuration(seekable)).toBe(true);
  expect(await lengthOf(seekable)).toBeGreaterThan(1);
});

test('joins the fragments of an MP4 recording, because some browsers play only the first', async () => {
  await userEvent.click(document.body);
  const file = await record(2, 'audio/mp4;codecs=opus');
  expect(await file.text()).toContain('moof');
  const indexed = await makeSeekable(file);
  expect(await indexed.text()).not.toContain('moof');
  expect(await lengthOf(indexed)).toBeGreaterThan(1);
});
