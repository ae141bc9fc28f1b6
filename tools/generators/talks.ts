/**
 * `npm run talks` creates the sound and the slides for the talks of the sample conferences. Run it after a change of
 * their texts. Needs espeak-ng and ffmpeg. The files are stored in `service/sample/conferences/media/`.
 */
import { copyFileSync, mkdtempSync, mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright';
import { harbour } from '../../service/sample/conferences/harbour.ts';
import { lending } from '../../service/sample/conferences/lending.ts';
import type { Talk } from '../../service/sample/conferences/talk.ts';
import { findBrowser } from '../commands/browser.mjs';
import { rawSound, speechTools } from './speakLines.ts';

const media = join(import.meta.dirname, '../../service/sample/conferences/media');
/**
 * The tools run inside this folder, so plain names such as `talk.pcm` refer to it. Results for
 * `media` need their full path.
 */
const folder = mkdtempSync(join(tmpdir(), 'talks-'));
const { ffmpeg, speakLines } = speechTools(folder);

/**
 * Background and text colour by the name of the talk. A talk without an entry here makes `slide`
 * throw.
 */
const colours: Record<string, [string, string]> = {
  harbour: ['#0b3954', '#bfd7ea'],
  lending: ['#4a2c2a', '#f0d9b5'],
};

/** Returns the slide that is shown during a chapter. */
const slide = ({ name, title, speakers }: Talk, heading: string, points: string[]) => `
  <style>
    body { margin: 0; width: 640px; height: 360px; background: ${colours[name]![0]}; color: ${colours[name]![1]};
      font: 19px/1.45 'DejaVu Sans', sans-serif; display: flex; flex-direction: column; box-sizing: border-box;
      padding: 40px 48px; }
    h1 { font-size: 27px; line-height: 1.25; margin: 0 0 18px; }
    ul { margin: 0; padding-left: 20px; } li { margin-bottom: 9px; }
    footer { margin-top: auto; font-size: 13px; opacity: .7; }
  </style>
  <h1>${heading}</h1><ul>${points.map((point) => `<li>${point}</li>`).join('')}</ul>
  <footer>${title[0]} · ${Object.values(speakers).at(-1)!.name}</footer>`;

/**
 * Draws one picture per slide and returns the index of the spoken line at which each slide
 * appears.
 */
async function drawSlides(talk: Talk) {
  const browser = await chromium.launch({ executablePath: findBrowser() });
  const page = await browser.newPage({ viewport: { width: 640, height: 360 } });
  const slides = [
    { heading: talk.title[0], points: [], from: 0 },
    ...talk.chapters.map(({ title, points }) => ({
      heading: title[0],
      points: points.map(([, text]) => text),
      from: talk.lines.findIndex(([, text]) => text.includes(points[0]![0])),
    })),
  ];
  for (const [index, { heading, points }] of slides.entries()) {
    await page.setContent(slide(talk, heading, points));
    await page.screenshot({ path: join(folder, `slide-${index}.png`) });
  }
  await browser.close();
  return slides.map(({ from }) => from);
}

async function make(talk: Talk) {
  // Keeps the order of the lines, so that `turns[i]` holds the time of `talk.lines[i]`.
  const lines = talk.lines.map(([speaker, text]) => ({
    voice: talk.speakers[speaker]!.voice,
    text,
  }));
  const spoken = speakLines(lines, { wordsPerMinute: 135, pauseMs: 1500 });
  const { turns } = spoken;
  writeFileSync(join(folder, 'talk.pcm'), spoken.sound);
  // The samples have no header, so their format must stand before the `-i` it describes.
  const sound = [...rawSound, '-i', 'talk.pcm'];

  const starts = (await drawSlides(talk)).map((line) => (line && turns[line]!.startMs) / 1000);
  const total = spoken.durationMs / 1000;
  // A slide stays until the next one starts, and the last until the end. Starts of 0 and 12.5 with
  // a total of 40 give 12.5 and 27.5 seconds. Chapters must therefore follow the order of the
  // lines.
  const list = starts.map((start, index) => {
    const lasts = (starts[index + 1] ?? total) - start;
    return `file slide-${index}.png\nduration ${lasts}`;
  });
  // The last slide is named again because the concat input of ffmpeg may not hold its final entry
  // for the given duration. `-t` cuts off what exceeds the sound.
  writeFileSync(
    join(folder, 'slides.txt'),
    `${list.join('\n')}\nfile slide-${starts.length - 1}.png\n`,
  );
  const coding =
    '-r 8 -pix_fmt yuv420p -c:v libx264 -preset veryslow -tune stillimage -crf 30 -c:a aac -b:a 32k';
  // Forces a key frame at 0, 4, 8 seconds and so on. The cut below and the live segments copy the
  // video without coding it again, so they depend on these places.
  const keyFrames = ['-force_key_frames', 'expr:gte(t,n_forced*4)'];
  const picture = ['-f', 'concat', '-i', 'slides.txt'];
  const length = ['-t', String(total)];
  ffmpeg(...picture, ...sound, ...length, ...coding.split(' '), ...keyFrames, 'talk.mp4');

  // Split the replay into two files, at the key frame that is nearest to the middle line.
  const middle = turns[Math.floor(turns.length / 2)]!.startMs / 1000;
  // A middle line at 61.3 seconds gives a cut at 60.
  const cut = Math.round(middle / 4) * 4;
  const ranges = [
    [0, cut],
    [cut, total],
  ] as const;
  const files = ranges.map(([from, to], index) => {
    const range = ['-ss', String(from), '-t', String(to - from)];
    const video = `${talk.name}-${index + 1}.mp4`;
    const audio = `${talk.name}-${index + 1}.mp3`;
    ffmpeg('-i', 'talk.mp4', ...range, '-c', 'copy', '-movflags', '+faststart', join(media, video));
    // Codes the sound from the raw samples rather than from the compressed track of the video.
    ffmpeg(...sound, ...range, '-c:a', 'libmp3lame', '-b:a', '24k', join(media, audio));
    return { video, audio, durationMs: Math.round((to - from) * 1000) };
  });

  writeFileSync(join(media, `${talk.name}.json`), `${JSON.stringify({ turns, files }, null, 1)}\n`);
  console.log(`${talk.name}: ${Math.round(total)} s`);
}

/** Cuts the video into the segments that guests load while the talk is live. */
function cutPieces({ name }: Talk) {
  // `single_file` keeps all segments in one file, and the playlist points to ranges in it. The
  // four seconds match the key frames.
  const pieces =
    '-i talk.mp4 -c copy -f hls -hls_time 4 -hls_list_size 0 -hls_segment_type fmp4 -hls_flags single_file';
  ffmpeg(...pieces.split(' '), `${name}-live.m3u8`);
  for (const ending of ['m3u8', 'm4s'])
    copyFileSync(join(folder, `${name}-live.${ending}`), join(media, `${name}-live.${ending}`));
}

mkdirSync(media, { recursive: true });
await make(lending);
await make(harbour);
// Both talks use the same working files, so they are made one after the other. This step reads the
// `talk.mp4` that the last call left behind and must follow the one for the same talk.
cutPieces(harbour);
rmSync(folder, { recursive: true });
