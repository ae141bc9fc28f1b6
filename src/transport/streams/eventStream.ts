/** Thrown when the connection of an event stream fails. An error in the handling of an event is thrown unchanged. */
export class EventStreamInterrupted extends Error {
  override name = 'EventStreamInterrupted';
}

/** Reads a server-sent event stream to its end, and calls back with the data of each event. */
export async function readEventStream(
  body: ReadableStream<Uint8Array>,
  onData: (data: string) => void,
): Promise<void> {
  const reader = body.getReader();
  const decoder = new TextDecoder();
  let unfinished = '';
  let data: string[] = [];

  const takeLine = (line: string) => {
    if (line === '') {
      if (data.length > 0) onData(data.join('\n'));
      data = [];
      return;
    }
    const [, field, value = ''] = /^([^:]*):? ?(.*)$/s.exec(line)!;
    if (field === 'data') data.push(value);
  };

  const takeText = (text: string) => {
    const lines = (unfinished + text).split('\n');
    unfinished = lines.pop()!;
    for (const line of lines) takeLine(line.replace(/\r$/, ''));
  };

  const read = () =>
    reader.read().catch((failure: unknown) => {
      throw new EventStreamInterrupted('event stream interrupted', { cause: failure });
    });

  try {
    for (let part = await read(); !part.done; part = await read())
      takeText(decoder.decode(part.value, { stream: true }));
    // The last event counts even without the empty line that ends it.
    takeText(`${decoder.decode()}\n\n`);
  } finally {
    reader.cancel().catch(() => {});
  }
}
