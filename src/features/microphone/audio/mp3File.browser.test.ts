/*
 * Converts generated tones to MP3, decodes the result and compares its duration and pitch with the
 * source. The other tests cover an aborted conversion, input that is refused or passed through,
 * and an audio context that doesn't start.
 */
import { expect, test, vi } from 'vitest';
import {
  AudioContextStartError,
  createAudioContext,
  waitForAudioContextRunning,
} from './context.ts';
import { convertToMp3File } from './mp3File.ts';
import { encodePcmWav } from './wav.ts';

const pitch = 440;

const tone = (seconds: number, sampleRate: number, channels = 1): Int16Array<ArrayBuffer> =>
  Int16Array.from({ length: seconds * sampleRate * channels }, (_, index) => {
    // The samples of one frame share a time, so with two channels the indexes 6 and 7 both belong
    // to frame 3.
    const time = Math.floor(index / channels) / sampleRate;
    return 12_000 * Math.sin(2 * Math.PI * pitch * time);
  });

/**
 * Returns the duration of a file and its pitch. The pitch is the number of times that the sound rises above 0 in one
 * second.
 */
async function analyse(file: Blob): Promise<{ seconds: number; pitch: number }> {
  const context = createAudioContext()!;
  const decoded = await context.decodeAudioData(await file.arrayBuffer());
  await context.close();
  const { sampleRate, duration } = decoded;
  // This is the second from 1 s to 2 s, away from the padding at the ends of an MP3. Because it
  // lasts one second, the count of rises is already in Hz.
  const samples = decoded.getChannelData(0).subarray(sampleRate, 2 * sampleRate);
  let rises = 0;
  for (let index = 1; index < samples.length; index += 1)
    if (samples[index - 1]! < 0 && samples[index]! >= 0) rises += 1;
  return { seconds: duration, pitch: rises };
}

// A mono WAV at 16,000 Hz is encoded directly. 96,000 Hz isn't an MP3 rate, so that file goes
// through the browser's decoder and `encodeMp3`.
test.each([
  ['in the format of this client', 16_000, 1],
  ['with two channels and an unsupported sample rate', 96_000, 2],
])('the MP3 has the duration and pitch of the recording %s', async (_, sampleRate, channels) => {
  const recording = encodePcmWav([tone(3, sampleRate, channels)], sampleRate, channels);
  const mp3 = await convertToMp3File(recording, 'talk.wav');
  expect([mp3.name, mp3.type]).toEqual(['talk.mp3', 'audio/mpeg']);
  const sound = await analyse(mp3);
  expect(sound.seconds).toBeGreaterThan(2.9);
  expect(sound.seconds).toBeLessThan(3.2);
  expect(Math.abs(sound.pitch - pitch)).toBeLessThan(3);
});

test('stops a conversion when its signal is aborted', async () => {
  const abort = new AbortController();
  const converting = convertToMp3File(
    encodePcmWav([tone(60, 16_000)], 16_000),
    'talk.wav',
    abort.signal,
  );
  // The encoder lets timers run after about 12 ms of work, so this abort can arrive in the middle
  // of the conversion.
  setTimeout(() => abort.abort(new Error('enough')), 20);
  await expect(converting).rejects.toThrow('enough');
});

test('refuses a file without sound, and returns an MP3 file unchanged', async () => {
  await expect(convertToMp3File(new Blob(['text']), 'a.txt')).rejects.toThrow();
  const mp3 = new Blob(['as it is'], { type: 'audio/mpeg' });
  expect(await (await convertToMp3File(mp3, 'a')).text()).toBe('as it is');
});

test('fails if an audio context never runs', async () => {
  const context = createAudioContext()!;
  vi.useFakeTimers();
  vi.spyOn(context, 'state', 'get').mockReturnValue('suspended');
  // The expectation is attached before the clock moves, so that the rejection already has a
  // handler when it comes.
  const waiting = expect(waitForAudioContextRunning(context)).rejects.toThrow(
    AudioContextStartError,
  );
  await vi.advanceTimersByTimeAsync(5000);
  await waiting;
  vi.useRealTimers();
  vi.restoreAllMocks();

  const abort = new AbortController();
  abort.abort(new Error('cancelled'));
  await expect(waitForAudioContextRunning(context, abort.signal)).rejects.toThrow('cancelled');
  await context.close();
  // The mock is gone by now, so this reads the real state of the closed context.
  await expect(waitForAudioContextRunning(context)).rejects.toThrow(AudioContextStartError);
});
