/*
 * Checks how readEventStream splits text into events and which errors it throws. The streams are
 * made in memory, so the tests decide where the bytes are cut.
 */
import { expect, test } from 'vitest';
import { EventStreamInterrupted, readEventStream } from './eventStream.ts';

function bodyOf(text: string, size = 5): ReadableStream<Uint8Array> {
  const bytes = new TextEncoder().encode(text);
  return new ReadableStream({
    start(body) {
      for (let at = 0; at < bytes.length; at += size) body.enqueue(bytes.slice(at, at + size));
      body.close();
    },
  });
}

// Pieces of five bytes cut the first Chinese character after its second byte and part a \r from
// its \n. Extra empty lines make no event, a bare "data" makes an empty one, and only one space
// after the colon is dropped.
test('reads complete events, however their bytes are split', async () => {
  const text =
    ': hello\r\nevent: note\r\ndata: 第一\r\ndata:二\r\n\r\n\n\ndata\nid: 3\n\ndata:  last';
  const events: string[] = [];
  await readEventStream(bodyOf(text), (data) => events.push(data));
  expect(events).toEqual(['第一\n二', '', ' last']);
});

test("distinguishes a broken connection from an event that can't be used", async () => {
  const broken = new ReadableStream<Uint8Array>({ pull: (body) => body.error(new Error('reset')) });
  await expect(readEventStream(broken, () => {})).rejects.toThrow(EventStreamInterrupted);
  const refuse = () => {
    throw new SyntaxError('not JSON');
  };
  await expect(readEventStream(bodyOf('data: x\n\n'), refuse)).rejects.toThrow(SyntaxError);
});
