/*
 * Tests how a session is replaced or trimmed when too much audio is waiting, using the real
 * channel state and a fake socket. The setup fills the channel with captured frames; the tests
 * then restart directly or let a socket begin the session, and check the numbering, the counters
 * and the status shown. The channel and the recorder store are shared by the tests, so both are
 * set up again before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { setCurrentTake } from '#features/recorderState/currentTake.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { enqueueRealtimeFrame } from '../audio/enqueue.ts';
import { framesFrom, numbersOf } from '../audio/testFrames.ts';
import { TranscribeMessageType } from '#schema/vorlane/recording/v1/socket_pb.ts';
import { TestSocket } from '../testSocket.ts';
import { beginOnSocket } from './beginOnSocket.ts';
import { channel } from './channel.ts';
import { resetRealtimeSession } from './reset.ts';
import { restartAtLiveEdge, restartRealtimeSession, takeAutomaticRestart } from './restart.ts';

// Each test begins with 60 frames of 200 ms, which is 12 seconds of sound, all of it still waiting
// to be sent.
beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  setCurrentTake();
  resetRealtimeSession();
  Object.assign(channel, { capturePhase: 'capturing', isTerminal: false });
  Object.assign(channel.session, { id: 'first', runId: 'run', serverSequence: 9n });
  writeRecorder({ phase: 'recording', transcribeAudioDropped: false });
  for (const frame of framesFrom(1, 60)) void enqueueRealtimeFrame(frame);
});

test('replaces a session that cannot catch up, and sends the last two seconds to the new one', () => {
  expect(restartAtLiveEdge('pending_audio')).toBe(true);
  const { session, counters, queue, recentAudio } = channel;
  expect(session.id).toMatch(/^vorlane-web-/);
  // The ten kept frames are numbered again from 1, so the sequence ends at 10 and the run and
  // server sequence of the old session are gone.
  expect(session).toMatchObject({ runId: '', serverSequence: 0n, audioSequence: 10n });
  expect(numbersOf(queue)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10]);
  expect(recentAudio.snapshot()).toEqual(queue);
  // Two seconds are 10 of the 60 frames, so 50 are dropped. The first kept frame was the 51st,
  // which began at 50 × 200 = 10,000 ms.
  expect(counters).toMatchObject({
    audioOffsetMs: 10_000,
    capturedAudioMs: 2000,
    droppedFrames: 50,
    isAudioIncomplete: true,
  });
  expect(useRecorderStore.getState()).toMatchObject({
    transcribeStatus: 'connecting',
    transcribeAudioDropped: true,
  });
  // The restart above has just begun the cooldown of 30 seconds, so this call leaves the new
  // session alone.
  expect(restartAtLiveEdge('pending_audio')).toBe(false);
});

test('begins a new session with the frame that the service expects', () => {
  // Frames 58 to 60 are carried over. Frame 58 began at 57 × 200 = 11,400 ms, and the frames keep
  // these positions although their numbers change.
  restartRealtimeSession({ expectedAudioSequence: 58n });
  expect(channel.queue.map(({ recordingStartMs }) => recordingStartMs)).toEqual([
    11_400, 11_600, 11_800,
  ]);
});

test('gives up the connection after two new sessions without progress', async () => {
  expect([takeAutomaticRestart('a'), takeAutomaticRestart('b')]).toEqual([true, true]);
  expect(takeAutomaticRestart('c')).toBe(false);
  expect(useRecorderStore.getState().transcribeStatus).toBe('degraded');
  // The capture closes asynchronously, so its phase is polled.
  await expect.poll(() => channel.capturePhase).toBe('closed');
});

/** Begins the session on a new socket, and returns the START messages and the numbers of all other frames. */
function begin() {
  const socket = new TestSocket();
  channel.connection.socket = socket.asWebSocket;
  beginOnSocket(socket.asWebSocket);
  const { START } = TranscribeMessageType;
  const starts = socket.sent.filter(({ type }) => type === START);
  expect(socket.sent[0]).toBe(starts[0]);
  // A frame counts whether it was sent or is still queued, so the result doesn't depend on how
  // much the socket took at once.
  const sent = socket.sent.slice(starts.length).map(({ sequence }) => Number(sequence));
  return { starts, frames: [...sent, ...numbersOf(channel.queue)] };
}

test('a first socket that opens late gets the last two seconds, and START has their position', () => {
  channel.session.identity = {
    title: 'Planning',
    occurredAt: new Date().toISOString(),
    timeZone: 'UTC',
    idempotencyKey: 'planning',
  };
  const { starts, frames } = begin();
  // The session keeps its id here, because trimming only numbers the frames again and moves the
  // offset.
  expect(starts).toMatchObject([{ sessionId: 'first', recordingAudioOffsetMs: 10_000n }]);
  expect(frames).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10]);
});

test.each([
  ['replaces the session', false],
  ['keeps a session that has begun a moment ago', true],
])('a later socket with too much audio %s, and sends START only once', (_, isRecent) => {
  // Zero puts the last restart far outside the cooldown, so a new one is allowed. The current time
  // blocks it.
  const liveEdgeRestartAt = isRecent ? Date.now() : 0;
  Object.assign(channel.counters, { isEstablished: true, liveEdgeRestartAt });
  const { starts, frames } = begin();
  // START carries the old id even when the session is replaced, because it goes out before the
  // replacement. The new session sends no START on this socket.
  expect(starts).toMatchObject([{ sessionId: 'first' }]);
  expect(channel.session.id === 'first').toBe(isRecent);
  // Within the cooldown all 60 frames survive; otherwise, only the last two seconds do.
  expect(frames).toHaveLength(isRecent ? 60 : 10);
  expect(useRecorderStore.getState().transcribeStatus).toBe(isRecent ? 'live' : 'connecting');
});
