import { existsSync, renameSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { Page } from '@playwright/test';
import { wavHeader } from '../../src/base/wavHeader.ts';
import { findBrowser } from '../../tools/commands/browser.mjs';

/** The number of seconds in the microphone's file. Each second has its own tone. */
export const toneCount = 80;
const sampleRate = 48_000;
/**
 * The lowest tone and the distance between tones, in Hz. Recordings keep these tones in every format, and clicks in the
 * sound of a busy machine don't turn one tone into the next.
 */
const lowest = 300;
const step = 50;

/** Settings for a Firefox whose microphone plays the file with the tones. */
export const toneFirefox = {
  browserName: 'firefox' as const,
  channel: 'moz-firefox',
  launchOptions: {
    executablePath: fileURLToPath(new URL('firefox.mjs', import.meta.url)),
    args: [],
    env: { ...process.env, MICROPHONE: toneFile() } as Record<string, string>,
    firefoxUserPrefs: {
      'media.navigator.permission.disabled': true,
      'media.autoplay.default': 0,
    },
  },
};

/** Settings for a Chromium whose microphone plays a file with another tone in each second. */
export const toneMicrophone = {
  launchOptions: {
    executablePath: findBrowser(),
    args: [
      '--use-fake-ui-for-media-stream',
      '--use-fake-device-for-media-stream',
      `--use-file-for-fake-audio-capture=${toneFile()}`,
    ],
  },
};

function toneFile(): string {
  const path = join(tmpdir(), `vorlane-tones-${toneCount}.wav`);
  if (existsSync(path)) return path;
  const samples = new Int16Array(toneCount * sampleRate);
  let phase = 0;
  for (let place = 0; place < samples.length; place += 1) {
    phase += (2 * Math.PI * (lowest + step * Math.floor(place / sampleRate))) / sampleRate;
    samples[place] = 12_000 * Math.sin(phase);
  }
  // Parallel tests may create the file at the same time, so each writes to its own file first.
  const own = `${path}.${process.pid}`;
  const header = wavHeader(samples.byteLength, { sampleRate });
  writeFileSync(own, Buffer.concat([header, Buffer.from(samples.buffer)]));
  renameSync(own, path);
  return path;
}

/**
 * Returns which seconds of the microphone's file a recording contains, in their order, and how many tenths of each
 * second.
 */
export async function secondsIn(page: Page, address: string) {
  const tenths = await page.evaluate(
    async ({ address, toneCount, sampleRate, lowest, step }) => {
      const file = await (await fetch(address)).arrayBuffer();
      const decoded = await new OfflineAudioContext(1, 1, sampleRate).decodeAudioData(file);
      const samples = decoded.getChannelData(0);
      const length = sampleRate / 10;
      const strengthOf = (frequency: number, from: number) => {
        const turn = 2 * Math.cos((2 * Math.PI * frequency) / sampleRate);
        let [last, before] = [0, 0];
        for (let place = 0; place < length; place += 1) {
          const weight = 0.5 - 0.5 * Math.cos((2 * Math.PI * place) / length);
          [last, before] = [samples[from + place]! * weight + turn * last - before, last];
        }
        return last * last + before * before - turn * last * before;
      };
      return Array.from({ length: Math.floor(samples.length / length) }, (_, tenth) => {
        const strengths = Array.from({ length: toneCount }, (_, second) =>
          strengthOf(lowest + step * second, tenth * length),
        );
        const strongest = Math.max(...strengths);
        return strongest < 1 ? undefined : strengths.indexOf(strongest);
      });
    },
    { address, toneCount, sampleRate, lowest, step },
  );

  const seconds: { second: number; tenths: number }[] = [];
  for (const second of tenths) {
    if (second === undefined) continue;
    const last = seconds.at(-1);
    if (last?.second === second) last.tenths += 1;
    else seconds.push({ second, tenths: 1 });
  }
  return seconds;
}
