/*
 * Drives `publisherConnection` with real browser streams, while the push library and the media
 * rooms are fakes. What `loadPushLibrary` yields decides the way: a library leads to a push, and a
 * `PushUnsupportedError` to a room. The connection reports into the shared `state`, which the
 * tests read at once for synchronous effects and poll for those of a reconnection. Losses are
 * simulated by calling the handlers that were registered with a fake client or room.
 */
import type { Room } from 'livekit-client';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { writeRecorder } from '#features/recorderState/recorderStore.ts';
import type { ConferenceMediaAccessRecord } from '#models/conferences/mediaAccess.ts';
import { MicrophoneCaptureError, PushUnsupportedError } from '../mediaErrors.ts';
import { loadPushLibrary } from '../push/loadPushLibrary.ts';
import { testPushLibrary } from '../push/testPushLibrary.ts';
import type { ConferenceMediaState } from './mediaState.ts';
import { publisherConnection } from './publisherConnection.ts';

vi.mock('../push/loadPushLibrary.ts');

/** The fake media rooms that were created, in their order. */
const rooms: TestRoom[] = [];
const publish = vi.fn(async () => {});
/**
 * Rejects unless a test queues another result, so opening the camera in a room fails as if another
 * program used it.
 */
const openCamera = vi.fn(async () => {
  throw new Error('in use');
});
class TestRoom {
  /**
   * Must equal `room_name` in `access`, because `joinRoom` rejects a room with another name.
   */
  name = 'hall';
  canPlaybackAudio = true;
  remoteParticipants = new Map();
  /**
   * Holds one handler per event, and a later one replaces the earlier. Tests call a handler from
   * here to fire its event, which works until `removeAllListeners` empties the map.
   */
  readonly listeners = new Map<string, (...args: unknown[]) => void>();
  readonly sent: MediaStreamTrack[] = [];
  readonly localParticipant = {
    name: 'Sam',
    isMicrophoneEnabled: true,
    isCameraEnabled: false,
    isScreenShareEnabled: false,
    trackPublications: new Map(),
    videoTrackPublications: new Map(),
    audioTrackPublications: new Map(),
    publishTrack: async (track: MediaStreamTrack) => {
      await publish();
      this.sent.push(track);
    },
    setScreenShareEnabled: async () => {
      throw new DOMException('', 'NotAllowedError');
    },
    setCameraEnabled: () => openCamera(),
  };
  connect = vi.fn(async () => {});
  disconnect = vi.fn(async () => {});
  constructor() {
    rooms.push(this);
  }
  on(event: string, listener: () => void) {
    this.listeners.set(event, listener);
    return this;
  }
  removeAllListeners = () => this.listeners.clear();
}
// The rest of the library stays real, so handlers are stored under its own event names and a test
// can use a real `LocalVideoTrack`. `vi.mock` is moved to the top, so the library must not be
// imported before `TestRoom` is defined.
vi.mock('livekit-client', async (load) => ({
  ...(await load<object>()),
  isBrowserSupported: () => true,
  Room: TestRoom as unknown as typeof Room,
}));

const endpoints = ['webtransport', 'rtm'].map((protocol) => ({
  protocol,
  url: `https://push.example/${protocol}`,
}));
const expires_at = '2030-01-01T00:00:00.000Z';
/**
 * Offers both ways, so the same answer serves a push and a later room. `can_publish` has to be
 * true, since `expectRole` rejects an organizer who may not send.
 */
const access: ConferenceMediaAccessRecord = {
  livekit: { server_url: 'wss://rooms.example', room_name: 'hall', access_token: 'token' },
  cdn_live: {
    provider: 'volcengine',
    stream_name: 'stage',
    push_endpoints: endpoints,
    play_endpoints: endpoints,
    expires_at,
  },
  can_publish: true,
  expires_at,
};

let state: ConferenceMediaState;
let connection: ReturnType<typeof publisherConnection>;
let microphone: MediaStream;
const join = vi.fn(async () => access);
const connect = () => connection.connect({ join, previewId: 'preview', microphone });
const soundOf = (stream?: MediaStream) => stream?.getAudioTracks()[0]?.readyState;

/**
 * Replaces the browser's dialog, and its number of calls tells how often the organizer had to
 * choose a screen.
 */
const chooseScreen = vi.spyOn(navigator.mediaDevices, 'getDisplayMedia');

beforeEach(() => {
  chooseScreen.mockReset();
  chooseScreen.mockImplementation(async () => document.createElement('canvas').captureStream());
  rooms.length = 0;
  join.mockClear();
  document.body.innerHTML = '<div id="preview"></div>';
  microphone = new AudioContext().createMediaStreamDestination().stream;
  connection = publisherConnection((next) => (state = next));
});
afterEach(() => connection.disconnect());

test('updates the layout whenever a source is turned on or off', async () => {
  const { library, clients, layouts } = testPushLibrary();
  vi.mocked(loadPushLibrary).mockResolvedValue(library);
  await connect();
  expect(state).toMatchObject({ status: 'connected', transport: 'volcengine' });
  await connection.setCameraEnabled(true);
  await connection.setScreenShareEnabled(true);
  // The user ends the shared screen in the browser's own bar.
  clients[0]!.observer.onCaptureStopped('screen-3');
  expect(state).toMatchObject({ cameraEnabled: true, screenShareEnabled: false });
  await connection.setCameraEnabled(false);
  // Three layouts for four changes: the camera alone gets 1280, goes down to 320 when the screen
  // takes 1280, and returns to 1280 when the screen ends. Turning off the last picture adds no
  // layout.
  expect(layouts).toEqual([['camera 1280'], ['screen 1280', 'camera 320'], ['camera 1280']]);
});

test('hides camera and screen from the audience during a pause, and shows them again after it', async () => {
  const { library, mixed } = testPushLibrary();
  vi.mocked(loadPushLibrary).mockResolvedValue(library);
  // The recorder's phase outlives a test, so without this the next one would start in the phase
  // left here.
  onTestFinished(() => writeRecorder({ phase: 'idle' }));
  await connect();
  await connection.setCameraEnabled(true);
  expect([...mixed]).toEqual(['sound-1', 'camera-2']);
  writeRecorder({ phase: 'paused' });
  await connection.setScreenShareEnabled(true);
  // During the pause, the new screen counts as on for the organizer, but doesn't enter the mix
  // until recording resumes.
  expect([...mixed]).toEqual(['sound-1']);
  expect(state).toMatchObject({ cameraEnabled: true, screenShareEnabled: true });
  writeRecorder({ phase: 'recording' });
  expect([...mixed]).toEqual(['sound-1', 'camera-2', 'screen-3']);
  // While a paused recording ends, the connection is still open.
  writeRecorder({ phase: 'paused' });
  // This phase is no longer `paused`, yet it must not bring the pictures back.
  writeRecorder({ phase: 'stopping' });
  expect([...mixed]).toEqual(['sound-1']);
});

test('reconnects a broken push with the same sources, without interrupting the recording', async () => {
  const { library, clients } = testPushLibrary();
  vi.mocked(loadPushLibrary).mockResolvedValue(library);
  await connect();
  await connection.setCameraEnabled(true);
  await connection.setScreenShareEnabled(true);
  const program = connection.recordingStream();
  // The service refuses the organizer once, by mistake.
  join.mockRejectedValueOnce({ response: { status: 404 } });
  clients[0]!.observer.onError(2001, 'lost');
  expect(state).toMatchObject({ status: 'reconnecting', cameraEnabled: true });
  expect(clients[0]!.isDestroyed).toBe(true);
  const isBack = { status: 'connected', cameraEnabled: true, screenShareEnabled: true };
  // An empty `waiting` is part of the condition, because sources to be restored are reported as on
  // while they are still opening.
  await expect.poll(() => state).toMatchObject({ ...isBack, waiting: [] });
  // One call for the first connection, one that was refused and one that succeeded.
  expect(join).toHaveBeenCalledTimes(3);
  expect(chooseScreen).toHaveBeenCalledTimes(1);
  expect(connection.recordingStream()).toBe(program);
  expect(soundOf(program)).toBe('live');
});

test.each([
  ['keeps the sources of a paused recording off', 'paused', false],
  ['turns on the sources of a running recording', 'recording', true],
] as const)('%s after a long time without a network', async (_, phase, isSeen) => {
  const { library, clients } = testPushLibrary();
  vi.mocked(loadPushLibrary).mockResolvedValue(library);
  await connect();
  await connection.setCameraEnabled(true);
  await connection.setScreenShareEnabled(true);
  writeRecorder({ phase });
  onTestFinished(() => writeRecorder({ phase: 'idle' }));
  clients[0]!.observer.onError(2001, 'lost');
  // The argument is computed before the fixed value applies, so the clock jumps 11 * 60,000 =
  // 660,000 ms ahead and then stands still until it is restored.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 11 * 60_000);
  const shown = { cameraEnabled: isSeen, screenShareEnabled: isSeen };
  await expect.poll(() => state).toMatchObject({ status: 'connected', waiting: [], ...shown });
  clock.mockRestore();
});

test('keeps the shared screen when the push breaks again before all sources are back', async () => {
  const { library, clients } = testPushLibrary();
  vi.mocked(loadPushLibrary).mockResolvedValue(library);
  await connect();
  await connection.setCameraEnabled(true);
  await connection.setScreenShareEnabled(true);
  const { create } = library;
  vi.spyOn(library, 'create').mockImplementationOnce((options) => {
    const client = create(options);
    // `restore` opens the camera before the screen, so this second loss comes while the screen is
    // still kept. `restore` then notices that the controls have changed and leaves the screen to
    // the third client.
    client.startCamera = async () => void client.observer.onError(2001, 'lost');
    return client;
  });
  clients[0]!.observer.onError(2001, 'lost');
  const isBack = { status: 'connected', cameraEnabled: true, screenShareEnabled: true };
  await expect.poll(() => state).toMatchObject({ ...isBack, waiting: [] });
  expect(clients).toHaveLength(3);
  expect(chooseScreen).toHaveBeenCalledTimes(1);
});

test.each([
  ['the organizer stops the broadcast', () => connection.disconnect()],
  ['the room is lost', () => rooms[0]!.listeners.get('disconnected')!()],
])('closes the shared screen if %s before all sources are back', async (_, end) => {
  const { library, clients } = testPushLibrary();
  vi.mocked(loadPushLibrary).mockResolvedValueOnce(library);
  vi.mocked(loadPushLibrary).mockRejectedValue(new PushUnsupportedError());
  const clone = vi.spyOn(MediaStream.prototype, 'clone');
  let refuseCamera = () => {};
  // The room's camera stays pending until `refuseCamera` is called. As the screen is restored
  // after the camera, this holds the restoration at a point where the screen is still kept.
  openCamera.mockReturnValueOnce(new Promise((_, refuse) => (refuseCamera = refuse)));
  await connect();
  await connection.setCameraEnabled(true);
  await connection.setScreenShareEnabled(true);
  clients[0]!.observer.onError(2001, 'lost');
  const [screen] = (clone.mock.results.at(-1)!.value as MediaStream).getVideoTracks();
  await expect.poll(() => state).toMatchObject({ status: 'connected', waiting: ['camera'] });
  expect(screen!.readyState).toBe('live');
  // The end comes before the camera answers, so the restoration resumes without its connection and
  // must not share the screen.
  end();
  refuseCamera();
  await expect.poll(() => screen!.readyState).toBe('ended');
});

test('shows a shared screen as ended if it ends while the push reconnects', async () => {
  const { library, clients } = testPushLibrary();
  vi.mocked(loadPushLibrary).mockResolvedValue(library);
  const clone = vi.spyOn(MediaStream.prototype, 'clone');
  await connect();
  await connection.setScreenShareEnabled(true);
  clients[0]!.observer.onError(2001, 'lost');
  expect(state.screenShareEnabled).toBe(true);
  const [screen] = (clone.mock.results.at(-1)!.value as MediaStream).getVideoTracks();
  screen!.stop();
  // `stop()` fires no `ended` event on the track itself, so the test sends the one that the
  // browser fires when sharing ends.
  screen!.dispatchEvent(new Event('ended'));
  expect(state).toMatchObject({ status: 'reconnecting', screenShareEnabled: false });
});

test('leaves a room that accepts no sound before joining the next one', async () => {
  const { library, clients } = testPushLibrary();
  vi.mocked(loadPushLibrary).mockResolvedValueOnce(library);
  vi.mocked(loadPushLibrary).mockRejectedValue(new PushUnsupportedError());
  await connect();
  // The push doesn't use `publish`, so this refusal hits the first room of the reconnection.
  publish.mockRejectedValueOnce(new Error('lost'));
  clients[0]!.observer.onError(2001, 'lost');
  await expect.poll(() => rooms[0]?.disconnect.mock.calls).toHaveLength(1);
  await expect.poll(() => state.status).toBe('reconnecting');
  await expect.poll(() => state).toMatchObject({ status: 'connected', waiting: [] });
  // The first room is left exactly once, and the second stays joined.
  expect(rooms.map(({ disconnect }) => disconnect.mock.calls.length)).toEqual([1, 0]);
});

test('keeps a source off that the organizer turns off while the push reconnects', async () => {
  const { library, clients } = testPushLibrary();
  vi.mocked(loadPushLibrary).mockResolvedValue(library);
  await connect();
  await connection.setCameraEnabled(true);
  await connection.setScreenShareEnabled(true);
  clients[0]!.observer.onError(2001, 'lost');
  expect(state).toMatchObject({ cameraEnabled: true, screenShareEnabled: true });
  // There is no connection to switch the camera, so this strikes it from the sources to restore,
  // and the state shows that without waiting.
  void connection.setCameraEnabled(false);
  const shown = { cameraEnabled: false, screenShareEnabled: true };
  expect(state).toMatchObject({ status: 'reconnecting', ...shown });
  await expect.poll(() => state).toMatchObject({ status: 'connected', waiting: [], ...shown });
});

test('can turn off the camera while it is opening again after a lost connection', async () => {
  const { library, clients } = testPushLibrary();
  vi.mocked(loadPushLibrary).mockResolvedValue(library);
  await connect();
  await connection.setCameraEnabled(true);
  let allow = () => {};
  const { create } = library;
  vi.spyOn(library, 'create').mockImplementationOnce((options) => {
    const client = create(options);
    // Taken out before it is replaced, because the delayed version calls it once `allow` has run.
    const { startCamera } = client;
    client.startCamera = async () => {
      await new Promise<void>((resolve) => (allow = resolve));
      return startCamera();
    };
    return client;
  });
  clients[0]!.observer.onError(2001, 'lost');
  await expect.poll(() => state).toMatchObject({ cameraEnabled: true, waiting: ['camera'] });
  void connection.setCameraEnabled(false);
  expect(state.cameraEnabled).toBe(false);
  // The camera now opens although it was given up. `turn` finds it gone from the sources to
  // restore and switches it off again, before it leaves `waiting`.
  allow();
  await expect.poll(() => state).toMatchObject({ cameraEnabled: false, waiting: [] });
});

test('a cancelled start does not affect the next one', async () => {
  const { library } = testPushLibrary();
  const waiting: ((loaded: typeof library) => void)[] = [];
  vi.mocked(loadPushLibrary).mockImplementation(
    () => new Promise((resolve) => void waiting.push(resolve)),
  );
  const givenUp = connect();
  await expect.poll(() => waiting).toHaveLength(1);
  connection.disconnect();
  const next = connect();
  await expect.poll(() => waiting).toHaveLength(2);
  // The cancelled attempt gets its library too, and first, so it would disturb the second one if
  // it were still active.
  for (const answer of waiting) answer(library);
  await Promise.all([givenUp, next]);
  await connection.setCameraEnabled(true);
  expect(state).toMatchObject({ status: 'connected', cameraEnabled: true });
});

test('tries every transport before it fails, but gives up at once without a microphone', async () => {
  const { library, clients } = testPushLibrary({ webTransport: 'blocked', rtm: 'full' });
  vi.mocked(loadPushLibrary).mockResolvedValue(library);
  await expect(connect()).rejects.toThrow('(webTransport: blocked; rtm: full)');
  expect(clients.every(({ isDestroyed }) => isDestroyed)).toBe(true);
  expect(state).toMatchObject({ status: 'error', errorKind: 'connection' });
  // Here the browser can push but both transports fail, so the room on offer isn't used, unlike
  // after a `PushUnsupportedError`.
  expect(rooms).toHaveLength(0);
  microphone.getTracks()[0]!.stop();
  await expect(connect()).rejects.toThrow(MicrophoneCaptureError);
  expect(state.errorKind).toBe('device');
});

test('uses a room if the browser cannot push, and keeps the recorded sound when the room disconnects', async () => {
  vi.mocked(loadPushLibrary).mockRejectedValue(new PushUnsupportedError());
  await connect();
  expect(state).toMatchObject({ status: 'connected', transport: 'livekit' });
  const [room] = rooms;
  // The room gets a separate track, so stopping that one doesn't end the microphone's own.
  expect(room!.sent[0]).not.toBe(microphone.getTracks()[0]);
  await connection.setScreenShareEnabled(true);
  expect(state.error).toBeUndefined();
  await connection.setCameraEnabled(true);
  expect(state.errorKind).toBe('device');

  const program = connection.recordingStream();
  room!.listeners.get('disconnected')!();
  expect(state).toMatchObject({ status: 'error', errorKind: 'disconnected' });
  expect(soundOf(connection.recordingStream())).toBe('live');
  expect(connection.recordingStream()).toBe(program);
  // Unlike the loss of the room, the organizer's own end also stops the recorded sound and gives
  // up the stream.
  connection.disconnect();
  expect(soundOf(program)).toBe('ended');
  expect(connection.recordingStream()).toBeUndefined();
});

test('hides the camera in a room during a pause, also when the camera is interrupted by a call', async () => {
  vi.mocked(loadPushLibrary).mockRejectedValue(new PushUnsupportedError());
  onTestFinished(() => writeRecorder({ phase: 'idle' }));
  await connect();
  const [picture] = document.createElement('canvas').captureStream().getVideoTracks();
  const { LocalVideoTrack } = await import('livekit-client');
  const track = new LocalVideoTrack(picture!);
  // Without a sender, the track has nothing to pause. An unconnected peer connection is enough,
  // because the test looks at calls of `replaceTrack` and not at the network.
  track.sender = new RTCPeerConnection().addTrack(picture!);
  const sent = vi.spyOn(track.sender, 'replaceTrack');
  const pauseUpstream = () => track.pauseUpstream();
  const resumeUpstream = () => track.resumeUpstream();
  const camera = { source: 'camera', track, pauseUpstream, resumeUpstream };
  const [room] = rooms;
  room!.localParticipant.trackPublications.set('camera', camera);
  room!.listeners.get('localTrackPublished')!(camera);
  writeRecorder({ phase: 'paused' });
  await expect.poll(() => sent.mock.lastCall).toEqual([null]);
  // Forgets the first `null`, which would satisfy the next poll before the camera has come back.
  sent.mockClear();
  // The library answers `unmute` by sending the picture again. The `UpstreamResumed` handler from
  // `joinRoom` then has to lead to another pause, so the last call is `null` once more.
  picture!.dispatchEvent(new Event('unmute'));
  await expect.poll(() => sent.mock.lastCall).toEqual([null]);
  writeRecorder({ phase: 'recording' });
  await expect.poll(() => sent.mock.lastCall).toEqual([picture]);
});
