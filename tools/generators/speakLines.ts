import { execFileSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';

const sampleRate = 22_050;

/** Options for ffmpeg to read or write sound without a file header. */
export const rawSound = ['-f', 's16le', '-ar', String(sampleRate), '-ac', '1'];

interface SpokenLine {
  /** A voice of espeak-ng, such as "en-gb+f4". */
  voice: string;
  text: string;
}

interface Pace {
  wordsPerMinute: number;
  /** The silence before, between and after the lines. */
  pauseMs: number;
}

const msOf = (sound: Buffer) => Math.round(sound.length / 2 / (sampleRate / 1000));

export function speechTools(folder: string) {
  const run = (program: string, ...words: string[]) =>
    execFileSync(program, words, { cwd: folder, stdio: ['ignore', 'ignore', 'inherit'] });
  const ffmpeg = (...words: string[]) => run('ffmpeg', '-y', '-loglevel', 'error', ...words);

  /** Returns the samples of a spoken line, without a file header. */
  function speak({ voice, text }: SpokenLine, wordsPerMinute: number): Buffer {
    run('espeak-ng', '-v', voice, '-s', String(wordsPerMinute), '-w', 'line.wav', text);
    ffmpeg('-i', 'line.wav', ...rawSound, 'line.pcm');
    return readFileSync(join(folder, 'line.pcm'));
  }

  /** Speaks lines one after the other. Returns the sound, and when each line begins. */
  function speakLines(lines: SpokenLine[], { wordsPerMinute, pauseMs }: Pace) {
    const silence = Buffer.alloc(Math.round((pauseMs / 1000) * sampleRate) * 2);
    const turns: { startMs: number; durationMs: number }[] = [];
    const sounds: Buffer[] = [silence];
    let clock = pauseMs;
    for (const line of lines) {
      const sound = speak(line, wordsPerMinute);
      turns.push({ startMs: clock, durationMs: msOf(sound) });
      sounds.push(sound, silence);
      clock += msOf(sound) + pauseMs;
    }
    return { sound: Buffer.concat(sounds), turns, durationMs: clock };
  }

  return { ffmpeg, speakLines };
}
