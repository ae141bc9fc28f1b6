import { readFileSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { extname, join } from 'node:path';
import type { ReplayFile } from '../../conferences/broadcastRecording.ts';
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
  /** Time of each line in the recording. */
  turns: { startMs: number; durationMs: number }[];
  /** Parts of the replay. */
  files: { video: string; audio: string; durationMs: number }[];
}

export const spokenOf = ({ name }: Talk): Spoken =>
  JSON.parse(readFileSync(join(media, `${name}.json`), 'utf8')) as Spoken;

const keyOf = (name: string) => `public/conferences/${name}`;

/** Stores a file of a talk in the object store, where everybody may read it. Returns its key. */
export async function keepFile({ objects }: Store, name: string): Promise<string> {
  const key = keyOf(name);
  if (!objects.find(key))
    await objects.put(key, types[extname(name)]!, await readFile(join(media, name)));
  return key;
}

/** Stores the parts of a talk's replay, and returns their keys and durations. */
export async function keepReplay(store: Store, talk: Talk) {
  const replay: Record<'audio' | 'video', ReplayFile[]> = { audio: [], video: [] };
  for (const { video, audio, durationMs } of spokenOf(talk).files) {
    replay.audio.push({ key: await keepFile(store, audio), durationMs });
    replay.video.push({ key: await keepFile(store, video), durationMs });
  }
  return replay;
}

/** Live video of a talk, as a playlist that grows during the broadcast. */
export class LivePicture {
  readonly #head: string;
  readonly #pieces: { lines: string; startMs: number }[] = [];
  readonly file: string;

  constructor({ name }: Talk) {
    this.file = `${name}-live.m4s`;
    const list = readFileSync(join(media, `${name}-live.m3u8`), 'utf8')
      // Use the full path of the video file, because the playlist is in another folder.
      .replaceAll(this.file, `/objects/${keyOf(this.file)}`);
    const [head = '', ...pieces] = list.replace('#EXT-X-ENDLIST', '').split(/(?=#EXTINF:)/);
    this.#head = head.replace(/#EXT-X-MEDIA-SEQUENCE.*\n/, '');
    let startMs = 0;
    for (const lines of pieces) {
      this.#pieces.push({ lines, startMs });
      startMs += Number(/#EXTINF:([\d.]+)/.exec(lines)![1]) * 1000;
    }
  }

  /** Start times of all pieces of the video, in milliseconds. */
  get starts() {
    return this.#pieces.map(({ startMs }) => startMs);
  }

  /** Returns the playlist after `count` pieces were sent. */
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
