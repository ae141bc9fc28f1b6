/*
 * Tests followStream against a real WebSocket server on this machine. Each test scripts the server
 * with serve, one function per connection, and starts the client with follow. The client opens
 * each connection with one byte, the number after which it wants to resume, and the server answers
 * with one-byte frames. The tests then compare the frames passed on, the outcome and the number of
 * connections.
 */
import { once } from 'node:events';
import type { AddressInfo } from 'node:net';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { WebSocket as NodeWebSocket, WebSocketServer, type WebSocket as Connection } from 'ws';
import { HttpFailure } from '#transport/http/httpFailure.ts';
import { followStream, type ResumableStream, type StreamDisconnected } from './resumableStream.ts';

let server: WebSocketServer;
/**
 * Counts the connections of the current test and also picks the function that handles the next
 * one.
 */
let connections: number;

beforeEach(async () => {
  vi.stubGlobal('WebSocket', NodeWebSocket);
  // Keeps the random waits between connections short.
  vi.spyOn(Math, 'random').mockReturnValue(0);
  // Port 0 lets the system choose a free port, which connect can read only once the server is
  // listening.
  server = new WebSocketServer({ port: 0 });
  connections = 0;
  await once(server, 'listening');
});
afterEach(() => {
  vi.unstubAllGlobals();
  server.close();
});

/** Handles each connection with the next function, which receives the number after which the client resumes. */
function serve(...parts: ((connection: Connection, after: number) => void)[]): void {
  server.on('connection', (connection) => {
    // Connections beyond the list get the last function again: with two functions, the third
    // connection is handled by the second.
    const part = parts[connections] ?? parts.at(-1)!;
    connections += 1;
    // Nothing is sent before the client's opening frame has arrived, as its first byte is the
    // number to resume after.
    connection.once('message', (frame: Buffer) => part(connection, frame[0]!));
  });
}

/**
 * Sends each number as a message of its own, so it must fit into one byte.
 */
const send = (connection: Connection, ...frames: number[]) => {
  for (const frame of frames) connection.send(Uint8Array.of(frame));
};

async function connect(): Promise<WebSocket> {
  const { port } = server.address() as AddressInfo;
  const socket = new WebSocket(`ws://localhost:${port}`);
  socket.binaryType = 'arraybuffer';
  // If a socket is closed before it is open, Node throws an error unless there is a listener.
  socket.addEventListener('error', () => {});
  return socket;
}

/** Follows a stream in which each frame is its own number. Frame 9 ends the stream. */
function follow(more: Partial<ResumableStream<number, string>> = {}) {
  const frames: number[] = [];
  const end = followStream<number, string>({
    name: 'number stream',
    open: connect,
    openingFrame: (cursor) => Uint8Array.of(Number(cursor)),
    read: ([number]) => number!,
    sequenceOf: BigInt,
    // Undefined keeps the stream going; anything else ends it and becomes the result of end.
    receive(frame) {
      frames.push(frame);
      return frame === 9 ? 'finished' : undefined;
    },
    ...more,
  });
  return { frames, end };
}

// The second connection is asked to resume after 2 but sends 2 once more. The client has to drop
// that repeat, so the frames are 1, 2, 3 and 9.
test('resumes after the last frame, and passes on no frame twice', async () => {
  const resumedAfter: number[] = [];
  serve(
    (connection) => {
      send(connection, 1, 2);
      connection.close(1012);
    },
    (connection, after) => {
      resumedAfter.push(after);
      send(connection, 2, 3, 9);
    },
  );
  const { frames, end } = follow();
  expect(await end).toBe('finished');
  expect(frames).toEqual([1, 2, 3, 9]);
  expect(resumedAfter).toEqual([2]);
});

// Code 1013 asks the client to try again later, so five more connections follow the first. Code
// 1000 is a normal close and isn't retried.
test.each([
  [1013, 6],
  [1000, 1],
])(
  'if each connection is closed with %i, the stream gives up after %i connections',
  async (code, tried) => {
    serve((connection) => connection.close(code));
    await expect(follow().end).rejects.toMatchObject({ name: 'StreamDisconnected', code });
    expect(connections).toBe(tried);
  },
);

test.each([
  ['a lost network', 'finished', new HttpFailure('Network Error', 'ERR_NETWORK')],
  [
    'a refusal',
    'refused',
    new HttpFailure('No', 'ERR_BAD_REQUEST', undefined, { status: 401, headers: {}, data: '' }),
  ],
])("a stream that can't be opened because of %s is %s in the end", async (_, outcome, failure) => {
  serve((connection) => send(connection, 9));
  // Only the first call fails. After a network error the second call really connects and receives
  // 9, whereas the 401 must end the stream without another try.
  const open = vi.fn(connect).mockRejectedValueOnce(failure);
  const end = follow({ open }).end.catch(() => 'refused');
  expect(await end).toBe(outcome);
});

// Each connection brings one frame and is then lost, so reaching 9 takes nine connections. That is
// more than the six after which the stream in the test above gives up.
test('an endless stream resets its retries after every frame', async () => {
  serve((connection, after) => {
    send(connection, after + 1);
    connection.close(1012);
  });
  expect(await follow({ endless: true }).end).toBe('finished');
  expect(connections).toBe(9);
});

test('an endless stream without frames reconnects quickly if its connections were stable', async () => {
  let now = 0;
  // Each look at the clock moves it on by 20 seconds, so even a connection that is closed at once
  // seems to have lasted long.
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => (now += 20_000));
  onTestFinished(() => clock.mockRestore());
  const lost = Array.from({ length: 7 }, () => (connection: Connection) => connection.close(1012));
  serve(...lost, (connection) => send(connection, 9));
  expect(await follow({ endless: true }).end).toBe('finished');
});

// Frames 1 to 6 take six connections, with five waits between them. Only the last wait is checked,
// with some room below its minimum of 320 milliseconds.
test('waits longer after each connection that was lost at once, even if it brought frames', async () => {
  vi.spyOn(Math, 'random').mockReturnValue(0.02);
  const times: number[] = [];
  serve((connection, after) => {
    times.push(performance.now());
    send(connection, after + 1);
    connection.close(1012);
  });
  await follow({ endless: true, receive: (frame) => (frame === 6 ? 'finished' : undefined) }).end;
  const waits = times.slice(1).map((time, index) => time - times[index]!);
  // The delays are at least 20, 40, 80, 160 and 320 milliseconds.
  expect(waits.at(-1)).toBeGreaterThan(300);
});

// The first connection is refused as too old, and recover answers with 5. The second connection
// then sends 5, 6 and 9, of which 5 is dropped because the stream resumes after it.
test('after a disconnect, the caller can resume at another frame or end the stream', async () => {
  serve(
    (connection) => connection.close(1008, 'too old'),
    (connection, after) => send(connection, after, after + 1, 9),
  );
  const recover = async ({ reason }: StreamDisconnected) =>
    reason === 'too old' ? { afterSequence: 5n } : undefined;
  const { frames, end } = follow({ recover });
  expect(await end).toBe('finished');
  expect(frames).toEqual([6, 9]);
});

// The close arrives while frame 1 is still being handled for 20 milliseconds. Frame 9 must
// nevertheless get its turn and decide the outcome, before the close can count as a disconnect.
test('handles one frame after the other, and all of them before the close event', async () => {
  serve((connection) => {
    send(connection, 1, 9);
    connection.close(1000);
  });
  const order: string[] = [];
  const { end } = follow({
    async receive(frame) {
      order.push(`begin ${frame}`);
      await new Promise((resolve) => setTimeout(resolve, 20));
      order.push(`end ${frame}`);
      return frame === 9 ? 'finished' : undefined;
    },
  });
  expect(await end).toBe('finished');
  expect(order).toEqual(['begin 1', 'end 1', 'begin 9', 'end 9']);
});

// The first connection stays open but never answers. After 300 milliseconds the client has to give
// it up and connect again.
test('silence counts as a lost connection', async () => {
  serve(
    () => {},
    (connection) => send(connection, 9),
  );
  expect(await follow({ silenceLimitMs: 300 }).end).toBe('finished');
  expect(connections).toBeGreaterThan(1);
});

test('an abort ends the stream and closes its connection', async () => {
  const control = new AbortController();
  serve((connection) => {
    connection.once('close', () => server.emit('left'));
    // Runs once the opening frame has arrived, so the abort meets an open connection.
    control.abort(new Error('page closed'));
  });
  // Listens before the stream is started, since the event could otherwise pass unnoticed. If the
  // client left its connection open, the last await would never finish.
  const left = once(server, 'left');
  await expect(follow({ signal: control.signal }).end).rejects.toThrow('page closed');
  await left;
});
