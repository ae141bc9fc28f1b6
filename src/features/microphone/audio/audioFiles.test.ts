/*
 * Checks the helpers that turn recorded sound into files: names, durations, sample rates,
 * resampling and the WAV format.
 */
import { expect, test } from 'vitest';
import { recordingDurationSeconds } from './duration.ts';
import { fileWithAudioExtension, withExtension } from './fileNames.ts';
import { nearestMp3SampleRate, resampleToPcm16 } from './mp3.ts';
import { encodePcmWav, readPcmWav } from './wav.ts';

// Parameters, case and spaces of the type don't matter, and only the last extension of a name is
// replaced.
test.each([
  ['audio/webm;codecs=opus', 'rec-1.tmp', 'rec-1.webm'],
  [' AUDIO/MP4 ; codecs="mp4a.40.2"', 'talk', 'talk.m4a'],
  ['audio/mpeg', 'a.b.wav', 'a.b.mp3'],
  ['audio/x-m4a', 'memo', 'memo.m4a'],
])('renames a file of type %s from %s to %s', (type, name, expected) =>
  expect(fileWithAudioExtension(new Blob([], { type }), name).name).toBe(expected),
);

test('does not take a dot in the name of a folder for an extension', () =>
  expect(withExtension('a.b/c', 'webm')).toBe('a.b/c.webm'));

// The fallback counts only if neither other value is a positive, finite number: 12.2 becomes 13
// despite a fallback of 15, but NaN and 0 let 14.1 become 15.
test.each([
  [12.2, undefined, 15, 13],
  [NaN, 0, 14.1, 15],
  [10, 20.5, 1, 21],
  [undefined, undefined, 0, 0],
])(
  'a duration of %s measured, %s expected and %s otherwise becomes %s seconds',
  (measured, hinted, fallback, expected) =>
    expect(recordingDurationSeconds(measured, hinted, fallback)).toBe(expected),
);

// 46,050 is exactly midway between 44,100 and 48,000, and the lower rate wins.
test.each([
  [44_100, 44_100],
  [46_050, 44_100],
  [96_000, 48_000],
  [10_000, 11_025],
])('converts a sample rate of %s Hz to %s Hz', (rate, expected) =>
  expect(nearestMp3SampleRate(rate)).toBe(expected),
);

test('resampling interpolates between samples, mixes the channels and limits the values', () => {
  const channels = [Float32Array.of(0, 1, -2), Float32Array.of(0, 0.5, -2)];
  const resampled = resampleToPcm16({ channels, sampleRate: 8000 }, 16_000, 1, 5);
  // The mixed samples are 0, 0.75 and -2. At twice the rate, the values from index 1 on are 0.375,
  // 0.75, -0.625, -2 and again -2 past the end. Positive values are scaled by 32,767 and negative
  // ones by 32,768.
  expect([...resampled]).toEqual([12_287, 24_575, -20_480, -32_768, -32_768]);
});

test('reads a WAV file that this client has written, but no other file', async () => {
  const samples = Int16Array.of(1, -2, 3);
  const file = encodePcmWav([samples.slice(0, 1), new Blob([samples.slice(1)])], 24_000);
  const bytes = new Uint8Array(await file.arrayBuffer());
  expect(new TextDecoder().decode(bytes.subarray(0, 4))).toBe('RIFF');
  // The length of the sound data is at byte 40, in little-endian order: 3 samples of 2 bytes.
  expect(new DataView(bytes.buffer).getUint32(40, true)).toBe(6);

  const read = await readPcmWav(file);
  expect(read?.sampleRate).toBe(24_000);
  expect([...new Int16Array(await read!.pcm.arrayBuffer())]).toEqual([1, -2, 3]);
  expect(await readPcmWav(encodePcmWav([samples], 24_000, 2))).toBeUndefined();
  expect(await readPcmWav(new Blob([new Uint8Array(100)]))).toBeUndefined();
});
