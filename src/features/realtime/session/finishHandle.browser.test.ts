/*
 * Tests the finish handle in two ways. Managed recordings run against the test service with a real
 * device store, to show that the handle waits for the end, reports the moment and clears the local
 * data. Plain sessions use a test socket, fake timers and a moment request that always fails after
 * a second, so that the number of requests at a given time reveals when the handle checks. The
 * expected counts depend on the delays in the handle: 15 seconds before the first check and 1.5
 * seconds between later ones.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { momentsApi } from '#models/moments/api.ts';
import { RunStatus } from '#schema/agent/summary/v1/run_progress_pb.ts';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import { TranscribeMessageType } from '#schema/vorlane/recording/v1/socket_pb.ts';
import { emptyLiveContent } from '#models/live/emptyLiveContent.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { TestDevice } from '#features/continuity/testDevice.ts';
import { TestSocket } from '../testSocket.ts';
import type { FinishOptions } from './finishedSession.ts';
import { createRealtimeFinishHandle } from './finishHandle.ts';
import { requestControl } from '#features/continuity/steps/controls.ts';
import { finishCapture } from '#features/continuity/device/captureFrame.ts';
import { storedRecordings } from '#features/continuity/device/readRecordings.ts';

const options: FinishOptions = {
  ownerId: 1,
  isOfConference: false,
  sessionId: '',
  audioOffsetMs: 0,
  traceId: '',
  isStarted: true,
  stopSequence: 1n,
  afterSequence: 0n,
  isTerminal: false,
  runId: '',
  isAudioIncomplete: false,
  content: {
    ...emptyLiveContent,
    segments: ['Good morning ', ' ', 'everybody'].map((text) => ({
      id: text,
      text,
      translations: [],
    })),
  },
};

beforeEach(async () => storeTokens(await service.signIn()));

test.each([true, false])(
  'follows a stopped recording until the service has stored it. Is its connection still open: %s',
  async (isConnected) => {
    const device = new TestDevice();
    const { managed } = device;
    await device.connect();
    await device.record(5);
    // In the second case only 2 of the 5 are sent before the connection closes, so the live
    // transcript lacks audio.
    await device.send(isConnected ? 5 : 2);
    if (!isConnected) device.socket!.close();
    await requestControl(managed, RecordingControlAction.STOP);
    await finishCapture(managed, true);

    const [onMomentCreated, onEnded] = [vi.fn(), vi.fn()];
    const handle = createRealtimeFinishHandle(
      isConnected ? device.socket : undefined,
      { ...options, sessionId: managed.id, managed },
      { onMomentCreated, onRunFailed: vi.fn(), onEnded },
    );
    await handle.wait();
    expect(handle.momentId()).toBeGreaterThan(0);
    expect(onMomentCreated).toHaveBeenCalledExactlyOnceWith(handle.momentId());
    expect(onEnded).toHaveBeenCalledOnce();
    // The service can accept the live transcript only if all audio reached it; with missing audio
    // the handle still ends, but reports false.
    expect(handle.finalized()).toBe(isConnected);
    // The handle discards the local data before it calls onEnded, so nothing may be left for this
    // owner.
    expect(storedRecordings(1)).toEqual([]);
  },
);

test('does not wait if there is neither a connection nor a moment', async () => {
  const callbacks = { onMomentCreated: vi.fn(), onRunFailed: vi.fn(), onEnded: vi.fn() };
  const handle = createRealtimeFinishHandle(undefined, options, callbacks);
  await handle.wait();
  expect([handle.momentId(), handle.finalized()]).toEqual([undefined, false]);
  // Each segment is trimmed and blank ones are dropped before joining, so the segment with a
  // single space adds no second space.
  expect(handle.transcriptPreview()).toBe('Good morning everybody');
});

/** Stops a session whose moment the service never completes. Each request for the moment takes a second. */
function stopPlainSession(socket?: TestSocket) {
  // Only these two timers are faked; other clocks and promises run as usual. The limit of 90
  // seconds in the handle is faked too.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // The call can be replaced only after it was read once.
  void momentsApi.getMoment;
  // The handle treats this error as retryable, so each failed request leads to another check
  // instead of ending the wait.
  const getMoment = vi.spyOn(momentsApi, 'getMoment').mockImplementation(
    () =>
      new Promise((_, reject) => {
        setTimeout(() => reject(new Error('No response')), 1000);
      }),
  );
  onTestFinished(() => {
    vi.useRealTimers();
    getMoment.mockRestore();
  });
  const handle = createRealtimeFinishHandle(
    socket?.asWebSocket,
    { ...options, sessionId: 'talk', momentId: 7, runId: 'run' },
    { onMomentCreated: vi.fn(), onRunFailed: vi.fn(), onEnded: vi.fn() },
  );
  /** Returns how often the moment has been requested after this time. */
  const requestsAfter = async (ms: number) => {
    await vi.advanceTimersByTimeAsync(ms);
    return getMoment.mock.calls.length;
  };
  return { handle, requestsAfter };
}

test('stops a session, and asks for its moment if the service stays silent', async () => {
  const socket = new TestSocket();
  const { handle, requestsAfter } = stopPlainSession(socket);
  // The open socket gets a STOP first, and the handle then waits 15 seconds: at 14.9 seconds there
  // is no request, at 15.1 there is one.
  expect(await requestsAfter(14_900)).toBe(0);
  const { STOP } = TranscribeMessageType;
  expect(socket.sent).toMatchObject([{ type: STOP, sessionId: 'talk', sequence: 1n }]);
  expect(await requestsAfter(200)).toBe(1);
  // The second request follows 1.5 seconds after the response to the first one.
  expect(await requestsAfter(2300)).toBe(1);
  // The first request runs from 15 to 16 seconds, so the next is due at 17.5. The count is still 1
  // at 17.4 seconds and becomes 2 at 17.6.
  expect(await requestsAfter(200)).toBe(2);
  handle.destroy();
});

test.each<[string, (socket: TestSocket, sequence: bigint) => void]>([
  [
    'a message',
    (socket, sequence) => {
      // The run id must match that of the session, or the message is ignored and triggers no
      // check.
      const value = { runId: 'run', status: RunStatus.RUNNING };
      socket.receive({ sequence, event: { case: 'summaryRun', value } });
    },
  ],
  ['the end of the connection', (socket) => socket.close()],
])('asks for the moment at once after %s, but not twice at the same time', async (_, happen) => {
  const socket = new TestSocket();
  const { handle, requestsAfter } = stopPlainSession(socket);
  happen(socket, 1n);
  expect(await requestsAfter(0)).toBe(1);
  // This comes while the first request is pending, when there is no delay to cut short, so it has
  // no effect. The sequence rises with each call, because a repeated number would be skipped.
  happen(socket, 2n);
  expect(await requestsAfter(900)).toBe(1);
  // The first request is over, and the next one is planned.
  expect(await requestsAfter(200)).toBe(1);
  // At 1.1 seconds the handle is waiting for its next check at 2.5, and this event ends that delay
  // at once.
  happen(socket, 3n);
  expect(await requestsAfter(0)).toBe(2);
  handle.destroy();
});

test.each([
  ['before its first request', new TestSocket(), 0],
  ['during a request', undefined, 1],
])('a handle that is destroyed %s sends no other', async (_, socket, requests) => {
  const { handle, requestsAfter } = stopPlainSession(socket);
  // With an open socket the handle is still waiting after its STOP, so there is no request yet.
  // Without one it asks immediately.
  expect(await requestsAfter(0)).toBe(requests);
  handle.destroy();
  const end = vi.fn();
  void handle.wait().then(end);
  // A minute exceeds both delays, so a check that survived destroy would show up in the count.
  expect(await requestsAfter(60_000)).toBe(requests);
  expect(end).toHaveBeenCalled();
});
