/*
 * Runs a device channel against a fake socket and a fake clock. `open` starts a channel and
 * records its sockets, states, tool requests and cancellations in arrays. The tests play the
 * service by passing frames to `receive`, and read the channel's replies from `sent`. Time moves
 * only when a test advances it, which also gives pending promises a chance to run.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampFromMs } from '@bufbuild/protobuf/wkt';
import { create, fromBinary, toBinary } from '#schema/runtime.ts';
import {
  DeviceClientFrameSchema,
  DeviceServerFrameSchema,
} from '#schema/vorlane/project/v1/device_channel_pb.ts';
import { ScriptInterpreter } from '#schema/vorlane/project/v1/device_tool_pb.ts';
import { createDeviceChannel, type DeviceChannelOptions } from './createDeviceChannel.ts';
import type { LocalToolOutcome, LocalToolRequest } from './localTools.ts';

type ServerFrame = MessageInitShape<typeof DeviceServerFrameSchema>['frame'];

/** A fake WebSocket. The test sends the messages of the service. */
class FakeSocket extends EventTarget {
  /**
   * The socket is open from the start and never sends an `open` event.
   */
  readyState: number = WebSocket.OPEN;
  binaryType = '';
  sent: ReturnType<typeof fromBinary<typeof DeviceClientFrameSchema>>['frame'][] = [];
  send = (bytes: Uint8Array) =>
    void this.sent.push(fromBinary(DeviceClientFrameSchema, bytes).frame);
  /**
   * The state changes before the event, so that listeners already see a closed socket. A second
   * call does nothing, so `close` is reported once.
   */
  close(): void {
    if (this.readyState === WebSocket.CLOSED) return;
    this.readyState = WebSocket.CLOSED;
    this.dispatchEvent(new Event('close'));
  }
  receive(frame: ServerFrame): void {
    // The frame goes through the real encoding, so the channel has to decode bytes. `slice` copies
    // them into a buffer of exactly their length, whereas the original buffer may be longer than
    // the message.
    const bytes = toBinary(DeviceServerFrameSchema, create(DeviceServerFrameSchema, { frame }));
    this.dispatchEvent(new MessageEvent('message', { data: bytes.slice().buffer }));
  }
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

async function open(options: Partial<DeviceChannelOptions> = {}) {
  const sockets: FakeSocket[] = [];
  const states: string[] = [];
  const asked: { request: LocalToolRequest; answer: (outcome: LocalToolOutcome) => void }[] = [];
  const cancelled: string[] = [];
  const channel = createDeviceChannel({
    identity: async () => ({ deviceId: 'd', deviceName: 'D', platform: 'linux', appVersion: '' }),
    boundProjectIds: async () => ['a', 'b', 'a'],
    // `push` returns the new length, so the index before it is that of the socket just added.
    openSocket: async () => sockets[sockets.push(new FakeSocket()) - 1] as unknown as WebSocket,
    // The promise stays pending until the test calls `answer`, so a test decides when a tool
    // finishes and in which order.
    runTool: (request) => new Promise((answer) => asked.push({ request, answer })),
    cancelTool: (callId) => void cancelled.push(callId),
    onState: (state) => void states.push(state),
    onRevoked: () => undefined,
    ...options,
  });
  // Lets the pending promises run, so that the hello has been sent if the socket opens at once.
  await vi.advanceTimersByTimeAsync(0);
  return { channel, sockets, states, asked, cancelled };
}

test('introduces this computer to the service, and reconnects after each lost connection', async () => {
  // Fixes the random part of the delays, so that the waits below are exact.
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
  const { channel, sockets, states } = await open();
  // The empty app version is sent as "0", and project "a", which `boundProjectIds` returns twice,
  // is named once.
  expect(sockets[0]!.sent).toMatchObject([
    { case: 'hello', value: { appVersion: '0', boundProjectIds: ['a', 'b'] } },
  ]);
  // The delay doubles from 0.5 to 8 seconds with each failure, then stays at 30 seconds. One
  // millisecond before its end there must be no new socket yet.
  for (const seconds of [0.5, 1, 2, 4, 8, 30, 30]) {
    sockets.at(-1)!.close();
    const before = sockets.length;
    await vi.advanceTimersByTimeAsync(seconds * 1000 - 1);
    expect(sockets).toHaveLength(before);
    await vi.advanceTimersByTimeAsync(1);
    expect(sockets).toHaveLength(before + 1);
  }
  sockets.at(-1)!.receive({ case: 'helloAck', value: {} });
  expect(states.at(-1)).toBe('online');
  const before = sockets.length;
  // Aborts the current attempt and the wait after it, so the new socket appears without any delay.
  channel.rehello();
  await vi.advanceTimersByTimeAsync(0);
  expect(sockets).toHaveLength(before + 1);
  // The connection counts as lost when the service has sent nothing for 75 seconds.
  await vi.advanceTimersByTimeAsync(75_000);
  expect(sockets.at(-1)!.readyState).toBe(WebSocket.CLOSED);
  channel.stop();
  expect(states.at(-1)).toBe('offline');
  // A remaining timer would mean that the stopped channel still waits or watches a connection.
  expect(vi.getTimerCount()).toBe(0);
});

test('reports a folder that is added while the connection is being opened', async () => {
  const folders = ['a'];
  const sockets: FakeSocket[] = [];
  const { channel } = await open({
    // Returns a copy, so that the first hello keeps the list without "b".
    boundProjectIds: async () => [...folders],
    async openSocket() {
      await new Promise((resolve) => setTimeout(resolve, 1000));
      return sockets[sockets.push(new FakeSocket()) - 1] as unknown as WebSocket;
    },
  });
  folders.push('b');
  channel.rehello();
  // The first socket opens after one second and is closed, as its hello is outdated. The second
  // attempt needs another second and reports both folders.
  await vi.advanceTimersByTimeAsync(2000);
  expect(sockets.at(-1)!.sent).toMatchObject([
    { case: 'hello', value: { boundProjectIds: ['a', 'b'] } },
  ]);
  channel.stop();
});

test('returns the result of a script that was interrupted on Windows', async () => {
  const { sockets, asked } = await open();
  const [socket] = sockets;
  const script = { interpreter: ScriptInterpreter.PYTHON, scriptPath: 'a.py' };
  const work = { case: 'runScript', value: script } as const;
  socket!.receive({ case: 'toolCall', value: { callId: '1', projectId: 'a', arguments: work } });
  // Read as an unsigned number, the exit code is 3221225786, which is too large for a signed
  // 32-bit field. It is sent as 3221225786 - 4294967296 = -1073741510.
  const ending = { exitCode: 0xc000013a, truncated: false, timedOut: false, durationMs: 1 };
  asked[0]!.answer({ ok: true, tool: 'run_script', ...ending, stdout: 'Half', stderr: '' });
  await vi.advanceTimersByTimeAsync(0);
  expect(socket!.sent.at(-1)).toMatchObject({
    value: { outcome: { value: { exitCode: -1073741510, stdout: 'Half' } } },
  });
});

test('answers each tool call once, on the connection from which the call came', async () => {
  const { sockets, asked, cancelled } = await open();
  const [socket] = sockets;
  const listFiles = { case: 'listFiles', value: { path: '' } } as const;
  const call = (callId: string, work: object = { arguments: listFiles }) =>
    socket!.receive({ case: 'toolCall', value: { callId, projectId: 'a', ...work } });
  const answers = () =>
    socket!.sent.flatMap((frame) =>
      frame.case === 'toolResult' ? `${frame.value.callId} ${frame.value.outcome.case}` : [],
    );
  // The clock of the service is ten seconds ahead of this computer's clock.
  socket!.receive({
    case: 'helloAck',
    value: { serverTime: timestampFromMs(Date.now() + 10_000) },
  });
  // 15 seconds from now on the local clock are only 5 seconds on the clock of the service, so the
  // tool gets a deadline of now + 5000.
  call('1', { arguments: listFiles, deadline: timestampFromMs(Date.now() + 15_000) });
  // A repeated call id must not start the tool again, so `asked` holds only two requests. Call 3
  // has no arguments and never reaches a tool.
  call('1');
  call('2');
  call('3', {});
  expect(asked.map(({ request }) => request.deadline)).toEqual([Date.now() + 5000, undefined]);
  socket!.receive({ case: 'cancel', value: { callId: '2' } });
  socket!.receive({ case: 'cancel', value: { callId: 'unknown' } });
  // The time includes half a millisecond, and the list must still be sent.
  const file = { path: 'a.md', isDir: false, sizeBytes: 1, modifiedAt: 1_703_412_345_678.5 };
  // Also answers call 2, which has been cancelled. This late result must not be sent.
  for (const { answer } of asked)
    answer({ ok: true, tool: 'list_files', entries: [file], nextPageToken: '' });
  await vi.advanceTimersByTimeAsync(0);
  // Call 3 fails on arrival, call 2 when it is cancelled, and call 1 is answered last, when its
  // tool has finished.
  expect(answers()).toEqual(['3 error', '2 error', '1 listFiles']);
  expect(cancelled).toEqual(['2']);
});
