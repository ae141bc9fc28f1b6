/*
 * Runs `openHls` in a real browser against playlists held in memory. `send` sets the playlists,
 * the replaced `open` of XMLHttpRequest serves them and records each name, and the test reads
 * `requested` to see what the player loaded.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { openHls } from './hlsStream.ts';

const folder = 'https://live.example';
/**
 * Taken before the spy replaces it. Otherwise the replacement would call itself without end.
 */
const { open } = XMLHttpRequest.prototype;

/** The names of the files that the player has requested. */
let requested: string[] = [];
let files: Record<string, string> = {};

/** Sets the pieces of the stream. */
function send(...pieces: string[]): void {
  // The playlist gets no end tag, so the player treats the stream as live and keeps loading the
  // playlist again.
  const lines = pieces.map((piece) => `#EXTINF:1,\n${folder}/${piece}`);
  files = {
    'stream.m3u8': `#EXTM3U\n#EXT-X-STREAM-INF:BANDWIDTH=1\n${folder}/pieces.m3u8\n`,
    'pieces.m3u8': `#EXTM3U\n#EXT-X-TARGETDURATION:1\n${lines.join('\n')}\n`,
  };
}

beforeEach(() => {
  requested = [];
  vi.spyOn(XMLHttpRequest.prototype, 'open').mockImplementation(function (
    this: XMLHttpRequest,
    method: string,
    url: string | URL,
  ) {
    const name = String(url).split('/').at(-1)!;
    requested.push(name);
    open.call(this, method, URL.createObjectURL(new Blob([files[name] ?? ''])), true);
  });
});

test('does not repeat the last piece when a stream without new pieces is opened again', async () => {
  // Both playbacks must use the same element, because `openHls` remembers the last piece for each
  // video.
  const video = document.createElement('video');
  const play = () => {
    const playback = new AbortController();
    onTestFinished(() => playback.abort());
    void openHls(video, { url: `${folder}/stream.m3u8`, signal: playback.signal, onFailure() {} });
    return playback;
  };
  send('one.ts');
  const first = play();
  await expect.poll(() => requested).toContain('one.ts');
  first.abort();
  requested = [];
  play();
  // Several loads of the playlist give the player time to request the old piece. Without this
  // wait, the next check could pass before the player had done anything.
  await expect
    .poll(() => requested.filter((name) => name === 'pieces.m3u8').length)
    .toBeGreaterThan(2);
  expect(requested).not.toContain('one.ts');
  send('one.ts', 'two.ts');
  await expect.poll(() => requested).toContain('two.ts');
});
