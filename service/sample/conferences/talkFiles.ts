import { readFileSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { extname, join } from 'node:path';
import type { ReplayFile } from '../../conferences/sentVideos.ts';
import type { Store } from '../../store.ts';
import type { Talk } from './talk.ts';

const media = join(import.meta.dirname, 'media');

const types: Record<string, string> = {
  '.m4s': 'video/mp4',
  '.mp3': 'audio/mpeg',
  '.mp4': 'video/mp4',
  '.svg': 'image/svg+xml',
};

interface Spoken {
  /** When each line is heard. */
  turns: { startMs: number; durationMs: number }[];
  /** The parts of its replay. */
  files: { video: string; audio: string; durationMs: number }[];
}

export const spokenOf = ({ name }: Talk): Spoken =>
  JSON.parse(readFileSync(join(media, `${name}.json`), 'utf8')) as Spoken;

const keyOf = (name: string) => `public/conferences/${name}`;

/** Puts a file of a talk into the object store, where everybody may read it. */
export async function keepFile({ objects }: Store, name: string): Promise<string> {
  const key = keyOf(name);
  if (!objects.find(key))
    await objects.put(key, types[extname(name)]!, await readFile(join(media, name)));
  return key;
}

/** Keeps the replay of a talk, part by part. */
export async function keepReplay(store: Store, talk: Talk) {
  const replay: Record<'audio' | 'video', ReplayFile[]> = { audio: [], video: [] };
  for (const { video, audio, durationMs } of spokenOf(talk).files) {
    replay.audio.push({ key: await keepFile(store, audio), durationMs });
    replay.video.push({ key: await keepFile(store, video), durationMs });
  }
  return replay;
}

/** The picture of a talk as its audience gets it while it is held. */
export class LivePicture {
  readonly #head: string;
  readonly #pieces: { lines: string; startMs: number }[] = [];
  readonly file: string;

  constructor({ name }: Talk) {
    this.file = `${name}-live.m4s`;
    const list = readFileSync(join(media, `${name}-live.m3u8`), 'utf8')
      // Each broadcast has a folder for its list, and all of them share the file.
      .replaceAll(this.file, `/objects/${keyOf(this.file)}`);
    const [head = '', ...pieces] = list.replace('#EXT-X-ENDLIST', '').split(/(?=#EXTINF:)/);
    this.#head = head.replace(/#EXT-X-MEDIA-SEQUENCE.*\n/, '');
    let startMs = 0;
    for (const lines of pieces) {
      this.#pieces.push({ lines, startMs });
      startMs += Number(/#EXTINF:([\d.]+)/.exec(lines)![1]) * 1000;
    }
  }

  /** When each piece begins. */
  get starts() {
    return this.#pieces.map(({ startMs }) => startMs);
  }

  /** The list that a player reads when so many pieces have been sent. */
  listAfter(count: number): string {
    const first = Math.max(0, count - 6);
    const pieces = this.#pieces.slice(first, count).map(({ lines }) => lines.trimEnd());
    const isOver = count === this.#pieces.length;
    return [
      this.#head.trimEnd(),
      `#EXT-X-MEDIA-SEQUENCE:${first}`,
      ...pieces,
      ...(isOver ? ['#EXT-X-ENDLIST'] : []),
      '',
    ].join('\n');
  }
}
