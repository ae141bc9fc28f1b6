/**
 * `npm run meeting` creates the sound for the sample share page. Run it after a change of the meeting's text. Needs
 * espeak-ng and ffmpeg.
 */
import { mkdtempSync, mkdirSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pinyin } from 'pinyin-pro';
import { meetingLines } from '../../src/demo/share/meetingLines.ts';
import { rawSound, speechTools } from './speakLines.ts';

const root = join(import.meta.dirname, '../..');
const folder = mkdtempSync(join(tmpdir(), 'meeting-'));
const { ffmpeg, speakLines } = speechTools(folder);

const voices = { he: 'f2', gu: 'm3', song: 'f4', ding: 'm7' };
const words = new Intl.Segmenter('zh', { granularity: 'word' });

/**
 * Returns the pinyin of a Chinese text, grouped by words. espeak-ng knows only few Chinese characters, but every
 * syllable in pinyin.
 */
function spelled(text: string): string {
  const syllables = pinyin(text, { toneType: 'num', type: 'array', v: true }).map((syllable) =>
    // espeak-ng marks syllables without a tone with 5 instead of 0.
    syllable.replace('0', '5'),
  );
  let place = 0;
  return Array.from(words.segment(text), ({ segment }) =>
    syllables.slice(place, (place += segment.length)).join(''),
  ).join(' ');
}

const lines = meetingLines.map(([speaker, text]) => ({
  voice: `cmn-latn-pinyin+${voices[speaker]}`,
  text: spelled(text),
}));
const { sound, turns, durationMs } = speakLines(lines, { wordsPerMinute: 165, pauseMs: 450 });
writeFileSync(join(folder, 'meeting.pcm'), sound);
mkdirSync(join(root, 'public/demo'), { recursive: true });
const file = join(root, 'public/demo/park-kickoff.mp3');
ffmpeg(...rawSound, '-i', 'meeting.pcm', '-c:a', 'libmp3lame', '-b:a', '32k', file);
writeFileSync(
  join(root, 'src/demo/share/speech.json'),
  `${JSON.stringify({ sizeBytes: statSync(file).size, durationMs, turns }, null, 1)}\n`,
);
rmSync(folder, { recursive: true });
console.log(`${Math.round(durationMs / 1000)} s`);
