import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { openHls } from './hlsStream.ts';

const folder = 'https://live.example';
const { open } = XMLHttpRequest.prototype;

/** The names of the files that the player has requested. */
let asked: string[] = [];
let files: Record<string, string> = {};

/** Sets the pieces of the stream. */
function send(...pieces: string[]): void {
  const lines = pieces.map((piece) => `#EXTINF:1,\n${folder}/${piece}`);
  files = {
    'stream.m3u8': `#EXTM3U\n#EXT-X-STREAM-INF:BANDWIDTH=1\n${folder}/pieces.m3u8\n`,
    'pieces.m3u8': `#EXTM3U\n#EXT-X-TARGETDURATION:1\n${lines.join('\n')}\n`,
  };
}

beforeEach(() => {
  asked = [];
  vi.spyOn(XMLHttpRequest.prototype, 'open').mockImplementation(function (
    this: XMLHttpRequest,
    method: string,
    url: string | URL,
  ) {
    const name = String(url).split('/').at(-1)!;
    asked.push(name);
    open.call(this, method, URL.createObjectURL(new Blob([files[name] ?? ''])), true);
  });
});

test('does not repeat the last piece when a stream without new pieces is opened again', async () => {
  const video = document.createElement('video');
  const play = () => {
    const run = new AbortController();
    onTestFinished(() => run.abort());
    void openHls(video, { url: `${folder}/stream.m3u8`, signal: run.signal, onFailure() {} });
    return run;
  };
  send('one.ts');
  const first = play();
  await expect.poll(() => asked).toContain('one.ts');
  first.abort();
  asked = [];
  play();
  await expect.poll(() => asked.filter((name) => name === 'pieces.m3u8').length).toBeGreaterThan(2);
  expect(asked).not.toContain('one.ts');
  send('one.ts', 'two.ts');
  await expect.poll(() => asked).toContain('two.ts');
});
