import { expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { playingStream } from '#features/microphone/sources/testSound.ts';
import { makeSeekable } from './makeSeekable.ts';

/** Second by second, as a recording is kept on the device. */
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

test('a recording that the browser has just made tells its length once it has an index', async () => {
  // Browsers play nothing before the user has done something.
  await userEvent.click(document.body);
  const file = await record(2, 'audio/webm;codecs=opus');
  expect(await lengthOf(file)).toBe(Infinity);
  expect(await lengthOf(await makeSeekable(file))).toBeGreaterThan(1);
});

test('a recording in fragments, of which some browsers play only the first, becomes whole', async () => {
  await userEvent.click(document.body);
  const file = await record(2, 'audio/mp4;codecs=opus');
  expect(await file.text()).toContain('moof');
  const indexed = await makeSeekable(file);
  expect(await indexed.text()).not.toContain('moof');
  expect(await lengthOf(indexed)).toBeGreaterThan(1);
});
