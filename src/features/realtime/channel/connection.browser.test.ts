/*
 * Drives the realtime channel in a browser against a test service whose answers are scripted, and
 * checks what the user sees and what audio the service has stored. The tests share the module
 * state of `channel`, the recorder store and the current take, so this state is rebuilt before a
 * test and cleared after it. Usually a test assigns a managed recording, connects, waits for
 * `captureReady`, records frames, and then disturbs the socket, the HTTP calls, the clock or the
 * network. Results arrive asynchronously, so they are mostly polled. Scripted failures must be in
 * place before the action that should meet them.
 */
import { service } from '#base/testing/service.ts';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { newTraceId } from '#base/traceId.ts';
import { currentTake, setCurrentTake } from '#features/recorderState/currentTake.ts';
import { testTake } from '#features/recorderState/testTake.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { admitFrame } from '../audio/admitFrame.ts';
import { startRealtimeCapture } from '../audio/realtimeCapture.ts';
import { closeRealtimeAudio } from '../audio/drain.ts';
import { enqueueRealtimeFrame } from '../audio/enqueue.ts';
import { createRealtimeAudioGraph } from '../audio/graph.ts';
import { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { newTestRecording } from '#features/continuity/testDevice.ts';
import { channel, nextAudioSequence } from './channel.ts';
import { connectRealtime } from './connect.ts';
import { watchRealtimeConnectivity } from './connectivity.ts';
import { endRealtimeTranscription, failRealtimeTransport } from './transcriptionLoss.ts';
import { checkHealth } from './healthChecks.ts';
import { startRealtimeHealthMonitor } from './healthMonitor.ts';
import { reconnectRealtimeNow } from './reconnectNow.ts';
import { forceRealtimeReconnect } from './reconnects.ts';
import { assignManaged } from '../session/openSession.ts';
import { untilServiceReady } from '../session/serviceReady.ts';
import { newSessionId } from './restart.ts';
import { beginRealtimeDrain, resetRealtimeSession } from './reset.ts';
import { runSlowRecoveryNow } from './slowRecoveryPlan.ts';
import type { AudioContextStallRecovery } from './stallRecovery.ts';
import { refreshSnapshot } from '#features/continuity/snapshots.ts';
import { waitForSnapshot } from '#features/continuity/steps/waiting.ts';
import { requestControl } from '#features/continuity/steps/controls.ts';
import { recoverStop } from '#features/continuity/stopping/stopRecovery.ts';

const socketAddress = 'GET /ws/realtime/transcribe';
/**
 * Position of the next frame from `record` in milliseconds. It is shared by all calls within a
 * test, so that later batches continue where the earlier ones ended.
 */
let recordingTime = 0;

/** Captures 200 ms of speech for each "x", and 200 ms of a quiet room for each ".". */
function record(sound: string): void {
  for (const each of sound) {
    // 3200 samples for 200 ms mean 16 samples per millisecond. At two bytes per sample, a frame
    // has 6400 bytes.
    const samples = new Int16Array(3200).fill(each === 'x' ? 5000 : 30);
    const audio = new Uint8Array(samples.buffer);
    // The call isn't awaited, but its arguments are evaluated at once. The sequence numbers
    // therefore follow the order of the characters, even if sending takes longer.
    void enqueueRealtimeFrame({
      sequence: nextAudioSequence(),
      audio,
      recordingStartMs: recordingTime,
    });
    recordingTime += 200;
  }
}

/**
 * Lets a test call `checkHealth` for its effect on the channel alone: nothing is recovered, nudged
 * or reported as silent, and a stall doesn't change the shown status.
 */
const noRemedies = {
  stall: { recover: () => false } as unknown as AudioContextStallRecovery,
  nudge() {},
  mayShowLoss: () => false,
  reportSilence() {},
};

/**
 * Both helpers are functions that read the store anew on each call, as `expect.poll` needs them
 * to.
 */
const status = () => useRecorderStore.getState().transcribeStatus;
const words = () => useRecorderStore.getState().segments.map(({ text }) => text);

/**
 * Needs the session identity that `beforeEach` sets. The tests call it before they connect, so
 * that the connection belongs to the managed recording.
 */
async function manage({ liveOnly = false } = {}): Promise<ManagedRecording> {
  const managed = newTestRecording();
  if (liveOnly) managed.keepIfChanged({ liveTranscriptionOnly: true });
  assignManaged({ managed, isRestored: false }, channel.session.identity!);
  return managed;
}

/** Opens a microphone, and connects it with live transcription. */
async function openMicrophone(): Promise<void> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
  testTake({ stream });
  await createRealtimeAudioGraph(stream);
}

// The session is reset before its fields are filled, so each test begins with its own id, trace id
// and idempotency key, and nothing from the previous test is mixed in.
beforeEach(async () => {
  storeTokens(await service.signIn());
  await service.reset();
  setCurrentTake();
  resetRealtimeSession();
  recordingTime = 0;
  channel.capturePhase = 'capturing';
  channel.session.id = newSessionId();
  channel.session.traceId = newTraceId();
  channel.session.identity = {
    title: 'A talk',
    occurredAt: new Date().toISOString(),
    timeZone: 'UTC',
    idempotencyKey: crypto.randomUUID(),
  };
  writeRecorder({ phase: 'recording', segments: [] });
});
afterEach(() => {
  resetRealtimeSession();
  // The tracks are reached through the current take, so they must be stopped before the take is
  // cleared. Otherwise the microphone would stay open.
  for (const track of currentTake()?.sound?.stream?.getTracks() ?? []) track.stop();
  setCurrentTake();
  writeRecorder({ phase: 'idle' });
  // Tests replace `Date.now`, `Math.random` and `navigator.onLine`. Without this step, the next
  // test would run with a shifted clock or without a network.
  vi.restoreAllMocks();
});

test('sends the audio that was recorded while the connection was lost', async () => {
  const managed = await manage();
  await connectRealtime();
  await expect.poll(() => managed.captureReady).toBe(true);
  record('xxxxx.....');
  await expect.poll(words).toHaveLength(1);

  await service.cut();
  record('xxxxx.....');
  // The second batch was recorded right after the cut, perhaps before the page noticed it. Waiting
  // here makes sure that the third batch is recorded while the loss is known, so both situations
  // are covered.
  await expect.poll(status).toBe('reconnecting');
  record('xxxxx.....');
  await expect.poll(words).toHaveLength(3);
  await closeRealtimeAudio();
  // All frames have been sent, but the service may need a moment to store them.
  const stored = async () => (await refreshSnapshot(managed)).watermarks?.durableAudio;
  // Three batches of 10 frames give 30 frames, and 30 × 200 ms = 6000 ms. A lost frame would leave
  // the end below this.
  await expect.poll(stored).toMatchObject({ sequence: 30n, mediaEndMs: 6000n });
});

test('sends the late frames of a busy device without a gap, even if the recording ends at that moment', async () => {
  const managed = await manage({ liveOnly: true });
  await connectRealtime();
  await expect.poll(() => managed.captureReady).toBe(true);
  channel.audio.isCapturing = true;
  // The lag falls from 7600 to 200 ms in steps of 200, which gives 38 frames. Together they last
  // 7600 ms, the end that the service must report below.
  for (let lagMs = 7600; lagMs > 0; lagMs -= 200) {
    const audio = new Uint8Array(new Int16Array(3200).fill(5000).buffer);
    void admitFrame({ audio, level: 1, lagMs });
  }
  // Closing begins while the admitted frames may still be under way, because none of the calls
  // above was awaited.
  await closeRealtimeAudio();
  const heardMs = async () => (await refreshSnapshot(managed)).watermarks?.durableAudio?.mediaEndMs;
  await expect.poll(heardMs).toBe(7600n);
  expect(managed.kept.audioIncomplete).toBe(false);
});

test('does not show a storage error if a recording ends after the page was frozen for long', async () => {
  const managed = await manage({ liveOnly: true });
  channel.capturePhase = 'draining';
  writeRecorder({ phase: 'stopping' });
  // 45 frames are 9 seconds of sound, and this test never connects, so none of it can be sent. The
  // recording must be marked as incomplete without an error in the recorder store.
  record('x'.repeat(45));
  expect(managed.kept.audioIncomplete).toBe(true);
  expect(useRecorderStore.getState().error).toBeUndefined();
});

test('places words correctly after an interruption of the live sound', async () => {
  testTake().clock.start();
  const managed = await manage({ liveOnly: true });
  await connectRealtime();
  await expect.poll(() => managed.captureReady).toBe(true);
  // `checkHealth` expects sound only while this is set. Without it, the gap below would not count
  // as a stall.
  channel.audio.isCapturing = true;
  const captureFrame = () => {
    const audio = new Uint8Array(new Int16Array(3200).fill(5000).buffer);
    void admitFrame({ audio, level: 1, lagMs: 0 });
  };
  captureFrame();
  // The gap must be longer than the 2000 ms after which `checkCapture` marks the sound as stalled.
  await new Promise((resolve) => setTimeout(resolve, 2500));
  checkHealth(noRemedies);
  // Each poll also captures a frame, so sound keeps coming in while the test waits for the segment
  // to move. Its new start must lie after the gap of 2500 ms, or later words would be placed too
  // early.
  const place = () => {
    captureFrame();
    return Number(managed.segment.mediaStartMs);
  };
  await expect.poll(place).toBeGreaterThan(2500);
  expect(managed.kept.audioIncomplete).toBe(true);
});

test('ends live transcription, but not the recording, if the service closes the connection for good', async () => {
  await service.script(socketAddress, { close: 1000 });
  await connectRealtime();
  record('x');
  await expect.poll(status).toBe('degraded');
  expect(channel.capturePhase).not.toBe('capturing');
  expect(useRecorderStore.getState()).toMatchObject({ phase: 'recording' });
  // A single request shows that a close with code 1000 is taken as final and isn't followed by
  // another attempt.
  expect((await service.requests()).filter(({ call }) => call === socketAddress)).toHaveLength(1);
});

test('gives up live transcription after three lost connections', async () => {
  vi.spyOn(Math, 'random').mockReturnValue(0);
  // Nine closes are scripted, far more than are needed. A fourth attempt would fail as well and be
  // counted, so the three requests below come from the limit and not from a success.
  await service.script(socketAddress, { close: 1012 }, 9);
  await connectRealtime();
  await expect.poll(status).toBe('degraded');
  expect((await service.requests()).filter(({ call }) => call === socketAddress)).toHaveLength(3);
});

test('shows that live transcription was given up if the user tries again during its last attempt', async () => {
  await openMicrophone();
  await service.script(socketAddress, { held: true });
  void connectRealtime();
  await expect.poll(() => channel.connection.socket).toBeDefined();
  // With two attempts already counted, the held connection is the last one allowed. Trying again
  // now must end in 'degraded' instead of leaving the status at 'reconnecting'.
  channel.connection.reconnectAttempts = 2;
  await reconnectRealtimeNow(true);
  expect(status()).toBe('degraded');
});

test.each([
  ['loses each connection', { close: 1012 }, 'errors.recordingStartFailed'],
  [
    'is behind a network without live connections',
    { status: 403 },
    'errors.liveConnectionsBlocked',
  ],
] as const)('ends a start that %s, and shows the reason', async (_, answer, errorKey) => {
  vi.spyOn(Math, 'random').mockReturnValue(0);
  const start = { phase: 'starting', resumeStage: 'preparing' } as const;
  writeRecorder(start);
  const managed = await manage();
  // The wait begins before the connection, so the failure reaches it as a rejection. Both cases
  // use up three attempts and differ only in the reason that is shown.
  const isReady = waitForSnapshot(managed, () => managed.captureReady);
  await service.script(socketAddress, answer, 9);
  void connectRealtime();
  await expect(isReady).rejects.toThrow(t(errorKey));
  expect((await service.requests()).filter(({ call }) => call === socketAddress)).toHaveLength(3);
  // `afterEach` writes only the phase, so the resume stage has to be cleared here.
  writeRecorder({ phase: 'idle', resumeStage: undefined });
});

test('ends a start if the network lets the connection hang, and shows the reason', async () => {
  writeRecorder({ phase: 'starting' });
  await manage();
  await service.script(socketAddress, { held: true }, 9);
  const isReady = untilServiceReady({ isRestored: false, assertGoesOn() {} });
  // The clock may jump only after the block has been noticed, since the expected message depends
  // on it.
  await expect.poll(() => channel.connection.isBlocked).toBe(true);
  // The real function is kept before it is replaced. If the replacement called `Date.now()`, it
  // would call itself without end.
  const now = Date.now.bind(Date);
  vi.spyOn(Date, 'now').mockImplementation(() => now() + 60_000);
  await expect(isReady).rejects.toThrow(t('errors.liveConnectionsBlocked'));
  writeRecorder({ phase: 'idle', resumeStage: undefined });
});

test('shows that this recording cannot be continued now, not that no recording can begin', async () => {
  writeRecorder({ phase: 'starting' });
  await manage();
  const now = Date.now.bind(Date);
  let passed = 0;
  // Each reading of the clock is a minute later than the one before: the first adds 60 seconds,
  // the second 120. A time limit is thus exceeded after a few readings, without real waiting.
  vi.spyOn(Date, 'now').mockImplementation(() => now() + (passed += 60_000));
  const isReady = untilServiceReady({ isRestored: true, assertGoesOn() {} });
  await expect(isReady).rejects.toThrow(t('errors.recordingContinuationUnavailable'));
  writeRecorder({ phase: 'idle', resumeStage: undefined });
});

test('accepts that the service does not know a new recording at first', async () => {
  const managed = await manage();
  await service.script('GET /realtime/recordings/*', { status: 404, delayMs: 700 });
  void connectRealtime();
  // The 404 arrives after about 700 ms, so sound begins only after the recording was reported as
  // unknown.
  setTimeout(() => record('xxxxxx'), 1200);
  // Sequences are bigints, and `0n` is falsy, so a watermark without stored audio doesn't end the
  // wait.
  const isHeard = waitForSnapshot(managed, ({ watermarks }) =>
    Boolean(watermarks?.durableAudio?.sequence),
  );
  expect((await isHeard).generation).toBe(1n);
});

test('does not connect while offline, and sends the missing audio afterwards', async () => {
  await openMicrophone();
  const managed = await manage();
  watchRealtimeConnectivity();
  await connectRealtime();
  await expect.poll(() => managed.captureReady).toBe(true);
  // This changes only what the page reads. The browser sends no event for it, so the test
  // dispatches 'online' itself further down.
  const isOnline = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  forceRealtimeReconnect();
  record('xxxxx.....');
  expect(status()).toBe('reconnecting');
  // Being offline must not use up the few attempts, and no timer is needed because the return of
  // the network triggers the next one.
  expect(channel.connection).toMatchObject({ reconnectAttempts: 0, reconnectTimer: undefined });

  isOnline.mockReturnValue(true);
  window.dispatchEvent(new Event('online'));
  await expect.poll(words).toHaveLength(1);
  expect(status()).toBe('live');
});

const attachCall = 'POST /realtime/recordings:attach';
const controlCall = 'POST /realtime/recordings:control';
const requestsTo = async (path: string) =>
  (await service.requests()).filter(({ call }) => call === path);

/** Waits until the last attempt to restart live transcription is over, and returns when the next one is due. */
async function secondsToNextAttempt(): Promise<number> {
  // A value up to 1000 ms, or below zero, may still belong to the attempt that is running, so the
  // poll waits for a newly planned one. For example, 29,400 ms remaining gives 29,400 / 15,000 =
  // 1.96, rounded up to 2, so 30 seconds.
  const remainingMs = () => channel.slowRecovery!.dueAt - Date.now();
  await expect.poll(remainingMs).toBeGreaterThan(1000);
  // All delays are multiples of 15 seconds, and a little of this one has already passed.
  return Math.ceil(remainingMs() / 15_000) * 15;
}

test('restarts live transcription of a recording that had to continue without it', async () => {
  await openMicrophone();
  currentTake()!.clock.start();
  const managed = await manage({ liveOnly: true });
  watchRealtimeConnectivity();
  await connectRealtime();
  startRealtimeCapture();
  await expect.poll(() => managed.captureReady).toBe(true);

  vi.spyOn(Math, 'random').mockReturnValue(0);
  // The cut is the first lost connection, and the two scripted closes are the second and third,
  // which is where live transcription is given up.
  await service.script(socketAddress, { close: 1012 }, 2);
  await service.cut(1012);
  await expect.poll(status).toBe('degraded');
  expect(await secondsToNextAttempt()).toBe(15);

  const isOnline = vi.spyOn(navigator, 'onLine', 'get');
  // An attempt that fails without a network doesn't count.
  for (const { remainsOnline = true, connects = false, seconds } of [
    { remainsOnline: false, seconds: 15 },
    { connects: true, seconds: 30 },
    { remainsOnline: false, seconds: 30 },
    { seconds: 60 },
    { seconds: 60 },
  ]) {
    // Also clears the list of requests, so that the single attach call expected below belongs to
    // this round.
    await service.reset();
    // Holding the attach call keeps the attempt open while the network state is changed. The
    // answer after the release decides whether it connects or fails with 503.
    await service.script(attachCall, { held: true, status: connects ? undefined : 503 });
    // After the connection, the pause, its seal and the end of the pause succeed, but not the skip to the current sound.
    await service.script(controlCall, { delayMs: 1 }, 3);
    await service.script(controlCall, { status: 400 });
    isOnline.mockReturnValue(true);
    runSlowRecoveryNow(true);
    await expect.poll(() => requestsTo(attachCall)).toHaveLength(1);
    isOnline.mockReturnValue(remainsOnline);
    await service.release();
    // Starting from 15 seconds, the offline failure keeps 15, the next one doubles it to 30,
    // another offline one keeps 30, and the last two give 60 and 60, so the delay stops growing
    // there.
    expect(await secondsToNextAttempt()).toBe(seconds);
  }
  await service.reset();
  isOnline.mockReturnValue(true);
  runSlowRecoveryNow(true);
  await expect.poll(status).toBe('live');
  expect(channel.slowRecovery).toBeUndefined();
});

test('begins no other attempt to restart live transcription before a failed one is over', async () => {
  await openMicrophone();
  currentTake()!.clock.start();
  const managed = await manage({ liveOnly: true });
  watchRealtimeConnectivity();
  await connectRealtime();
  startRealtimeCapture();
  await expect.poll(() => managed.captureReady).toBe(true);
  failRealtimeTransport();
  expect(await secondsToNextAttempt()).toBe(15);

  await service.reset();
  // Holds the attempt after its attach call, so that the socket can be lost while the attempt
  // still waits for an answer.
  await service.hold(controlCall);
  runSlowRecoveryNow(true);
  await expect.poll(() => requestsTo(controlCall)).toHaveLength(1);
  await service.cut();
  await expect.poll(() => channel.connection.socket).toBeUndefined();
  // The socket is gone, but the first attempt isn't over. This call must therefore not attach
  // again, and the half second below gives a wrong second request time to appear.
  runSlowRecoveryNow(true);
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(await requestsTo(attachCall)).toHaveLength(1);
  await service.release();
  // The failed attempt counts once, so the delay goes from 15 to 30 seconds.
  expect(await secondsToNextAttempt()).toBe(30);
  runSlowRecoveryNow(true);
  await expect.poll(status).toBe('live');
});

test('does not show a lost connection after the page was frozen for some seconds', async () => {
  await openMicrophone();
  const managed = await manage({ liveOnly: true });
  await connectRealtime();
  startRealtimeCapture();
  startRealtimeHealthMonitor();
  await expect.poll(() => managed.captureReady).toBe(true);
  await expect.poll(() => channel.connection.sentSequence).toBeGreaterThan(1n);

  const shown = new Set<string>();
  // Collects each status as it is written, because a short 'reconnecting' could slip through
  // between two polls.
  onTestFinished(useRecorderStore.subscribe(() => shown.add(status())));
  // Blocks the main thread for 3.5 seconds, more than the 2 seconds after which the health monitor
  // assumes a frozen page. It then resets its marks instead of taking the missing sound for a
  // stall.
  for (const end = performance.now() + 3500; performance.now() < end;);
  const { sentSequence } = channel.connection;
  await expect.poll(() => channel.connection.sentSequence).toBeGreaterThan(sentSequence + 15n);
  expect([...shown]).not.toContain('reconnecting');
});

test('waits between its requests if the service refuses to skip audio', async () => {
  await openMicrophone();
  const managed = await manage({ liveOnly: true });
  await connectRealtime();
  startRealtimeCapture();
  await expect.poll(() => managed.captureReady).toBe(true);

  const control = 'POST /realtime/recordings:control';
  await service.script(control, { status: 412 }, 1000);
  const asked = async () =>
    (await service.requests()).filter(({ call }) => call === control).length;
  const begun = performance.now();
  // Asks the channel to skip to the current sound, which sends control requests that are all
  // refused here.
  managed.liveEdgeRequired = true;
  await expect.poll(asked).toBeGreaterThan(0);
  await new Promise((resolve) => setTimeout(resolve, 1000));
  // One request every two seconds, instead of one for each frame.
  expect(await asked()).toBeLessThanOrEqual(1 + (performance.now() - begun) / 2000);
});

test('connects again after the network was lost while audio was being skipped', async () => {
  await openMicrophone();
  const managed = await manage({ liveOnly: true });
  watchRealtimeConnectivity();
  await connectRealtime();
  startRealtimeCapture();
  await expect.poll(() => managed.captureReady).toBe(true);

  await service.script('POST /realtime/recordings:control', { delayMs: 300, drop: 'request' }, 99);
  managed.liveEdgeRequired = true;
  await expect.poll(() => channel.isSkippingToLiveEdge).toBe(true);
  // The network goes away in the middle of the skip, whose requests are dropped after 300 ms. The
  // skip has to end by itself before the channel can be expected to return.
  const isOnline = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  forceRealtimeReconnect();
  await expect.poll(() => channel.isSkippingToLiveEdge).toBe(false);
  expect(status()).toBe('reconnecting');

  // Removes the scripted failures first, since the 'online' event starts the new attempt at once.
  await service.reset();
  isOnline.mockReturnValue(true);
  window.dispatchEvent(new Event('online'));
  await expect.poll(status).toBe('live');
});

test('stays responsive if the recording stops before it has skipped audio', async () => {
  const managed = await manage({ liveOnly: true });
  await connectRealtime();
  await expect.poll(() => managed.captureReady).toBe(true);
  // Without a response to the stop, the recording still looks active.
  await service.hold('POST /realtime/recordings:control');
  managed.liveEdgeRequired = true;
  beginRealtimeDrain();
  // Not awaited, because the answer is held. The empty handler keeps a later failure from being
  // reported as an unhandled rejection.
  requestControl(managed, RecordingControlAction.STOP).catch(() => {});

  // Counts how often the work on this recording checks that it may go on. A loop that repeats
  // without waiting would pass 100 calls quickly.
  const steps = vi.spyOn(managed, 'assertActive');
  channel.audio.isCapturing = true;
  void admitFrame({ audio: new Uint8Array(6400), level: 1, lagMs: 0 });
  await managed.sound.flush();
  // A timer runs only after the pending microtasks, so steps that follow each other directly are
  // included in the count.
  await new Promise((resolve) => setTimeout(resolve));
  expect(steps.mock.calls.length).toBeLessThan(100);
});

test('reports that the rest of the audio is missing if live transcription has ended early', async () => {
  const managed = await manage({ liveOnly: true });
  await connectRealtime();
  await expect.poll(() => managed.captureReady).toBe(true);
  record('xxxxx');
  // Makes sure that the first five frames were sent before transcription ends. The next five come
  // too late, so the service has only half of the sound.
  await expect.poll(() => channel.connection.sentSequence).toBe(5n);
  endRealtimeTranscription('No more');
  record('xxxxx');

  await requestControl(managed, RecordingControlAction.STOP);
  await recoverStop(managed, channel.connection.socket);
  const { stopReceipt } = await refreshSnapshot(managed);
  expect(stopReceipt).toMatchObject({ fullRecordingRecoveryRequired: true });
});
