/*
 * Exercises `BroadcastSteps` in a browser with a publisher that only records its calls and a
 * service whose responses are scripted. A test first scripts the responses that its steps will use
 * up, then opens a console with `openConsole`, runs steps such as `begin` and `end`, and finally
 * compares the console's state, the recorder's state and the requests that reached the service.
 * The recorder, `localStorage` and `closeConsole` are shared by all tests, so the hooks around
 * each test reset them, and a recording has to finish stopping before the next test begins.
 */
import { service } from '#base/testing/service.ts';
import { holdWaits, skipWaits } from '#base/testing/skipWaits.ts';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { useAuthStore } from '#features/account/session/authStore.ts';
import type { ConferencePublisherHandle } from '#features/broadcast/publisher/publisherHandle.ts';
import { writeConferenceTranslationLanguages } from '#features/conference/translationChoice.ts';
import { associateRecording } from '#features/continuity/opening/associations.ts';
import { loudness } from '#features/microphone/sources/testSound.ts';
import { completeBroadcast } from '#features/recorderState/conference/broadcastCompletion.ts';
import {
  readConferenceRecordingPointer,
  saveConferenceRecordingPointer,
} from '#features/recorderState/conference/recoveryPointer.ts';
import { currentTake } from '#features/recorderState/currentTake.ts';
import { recordingStatus } from '#features/recorderState/recordingStatus.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { registerRecorderActions } from '#features/recorderState/actions.ts';
import { turnMicrophone } from '#features/recorderState/turnMicrophone.ts';
import { recorderActions } from '#features/recording/recorderActions.ts';
import { testTarget } from '#models/conferences/testTarget.ts';
import { t } from '#i18n/texts.ts';
import { recordingLock } from '#transport/session/runningRecording.ts';
import { broadcastSound } from './broadcastSound.ts';
import { BroadcastSteps } from './broadcastSteps.ts';
import { wasOnAirRecently } from './wasOnAirRecently.ts';

registerRecorderActions(async () => recorderActions);

/**
 * This is the getter itself and not a snapshot. Each `recorder()` reads the current state, which
 * lets `expect.poll` see later changes.
 */
const recorder = useRecorderStore.getState;
const prepare = 'POST /organizer/conferences/1/sessions/2/broadcasts:prepare';
const listBroadcasts = 'GET /organizer/conferences/1/sessions/2/broadcasts';
const joinMedia = 'POST /organizer/conferences/1/sessions/2:join-media';
/**
 * The path names broadcast 3, so a request to end broadcast 4 isn't counted where a test counts
 * the requests to `complete`.
 */
const complete = 'POST /organizer/conferences/1/sessions/2/broadcasts/3:complete';

/** Returns a publisher that sends nothing. Its recording stream is the microphone. */
function testPublisher(): ConferencePublisherHandle {
  // Holds the microphone of the last successful `start`. It stays undefined if a test makes
  // `start` fail, so `recordingStream()` tells whether the publisher is connected.
  let stream: MediaStream | undefined;
  return {
    start: vi.fn(async (_, microphone) => {
      stream = microphone;
    }),
    stop: vi.fn(() => {
      stream = undefined;
    }),
    recordingStream: () => stream,
  };
}

/**
 * Holds the closing function of the console that was opened last. A test that opens a second
 * console must close the first one before, or that one keeps following the recorder.
 */
let closeConsole = () => {};

/**
 * Opens a console the way the page does: the publisher is connected first, then the console
 * follows the recorder, then an entry appears. `chosen` is laid over the test target, so `{
 * broadcast_id: 3 }` shows an existing broadcast, while the default shows a session without one.
 * All questions are answered with yes unless a test overrides the next answer.
 */
function openConsole(chosen: object = {}) {
  const publisher = testPublisher();
  const onEndFailed = vi.fn();
  const confirmTakeOver = vi.fn(async () => true);
  const confirmSecondTalk = vi.fn(async () => true);
  const confirmEnd = vi.fn(async () => true);
  const steps = new BroadcastSteps({
    leaveTranscript() {},
    onEndFailed,
    confirmTakeOver,
    confirmSecondTalk,
    confirmEnd,
  });
  steps.connectPublisher(publisher);
  closeConsole = steps.open();
  steps.broadcast.showEntry({ target: { ...testTarget, ...chosen }, organizerName: '' });
  return { steps, publisher, onEndFailed, confirmTakeOver, confirmSecondTalk, confirmEnd };
}

const startedAt = '2026-03-05T09:00:00Z';

/**
 * A broadcast that is still open, as the service lists it. The service sends IDs as strings, such
 * as '3', while targets hold them as numbers, such as 3.
 */
const theirs = { broadcastId: '3', sessionId: '2', sequence: 1, startedAt, resumable: true };

/** Sets which broadcasts the service lists for the session in its next responses. */
const scriptBroadcasts = (broadcasts: object[], times = 1) =>
  service.script('GET *sessions/2/broadcasts', { body: { broadcasts: { broadcasts } } }, times);

/**
 * Compares only the path, because `split(' ')[1]` drops the method. The match is at the end of the
 * call, so the path of the list doesn't also match the longer one that ends in
 * `broadcasts:prepare`.
 */
const requestsTo = async (call: string) =>
  (await service.requests()).filter((request) => request.call.endsWith(call.split(' ')[1]!));

/** Ends the broadcast in the way another page of the application does. */
async function endElsewhere(): Promise<void> {
  // The response is scripted first because `completeBroadcast` uses it up. The call goes past
  // `BroadcastSteps`, so no step of the console runs and `busy` isn't set.
  await service.script(complete, { body: { broadcastId: '3' } });
  const userId = useAuthStore.getState().user!.id;
  await completeBroadcast(userId, { ...testTarget, broadcast_id: 3 });
}

beforeEach(async () => {
  localStorage.clear();
  await service.reset();
  // `senderId` throws without a signed-in user, and every start would then end in a
  // `lifecycleError`.
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  await service.script('POST *:attach-moment', { body: {} }, 9);
  // Browsers play no sound before the user has interacted with the page.
  await userEvent.click(document.body);
});

afterEach(async () => {
  // The console is closed first so that it no longer reacts when the recording stops. The wait
  // matters because the recorder is shared: `end` does nothing while the phase is 'stopping', so
  // an unfinished stop would leak into the next test.
  closeConsole();
  recorder().stopRecording('console');
  await expect.poll(() => recorder().phase).not.toBe('stopping');
});

test('opens a broadcast with the same key after each failure, and ends it only once', async () => {
  const { steps, publisher, confirmTakeOver } = openConsole();
  // The first start sends one request and repeats it three times, which uses up the four 500
  // responses. Without the skipped waits, the test would sit through the pauses between them.
  [500, 1500, 3000].forEach(skipWaits);
  await service.script(prepare, { status: 500 }, 4);
  await service.script(prepare, { body: { broadcastId: '3', sequence: 1 } });
  await service.script(complete, { body: { broadcastId: '3' } });
  await steps.begin();
  expect(steps.broadcast.store.getState().lifecycleError).toBeTruthy();
  expect(publisher.start).not.toHaveBeenCalled();

  // The service may have opened the broadcast although it answered with an error.
  await scriptBroadcasts([theirs], 9);
  // The first call sets `busy` before it awaits anything, so the second call returns at once.
  // Together with the four failed requests this makes the five that are expected below.
  await Promise.all([steps.begin(), steps.begin()]);
  expect(confirmTakeOver).not.toHaveBeenCalled();
  expect(recorder()).toMatchObject({ phase: 'recording', conferenceTarget: { broadcast_id: 3 } });
  // The whole bodies are compared as text, so a set of size 1 means that no repeat differed from
  // the first request in its key or in anything else.
  const keys = (await requestsTo(prepare)).map(({ body }) => JSON.stringify(body));
  expect(keys).toHaveLength(5);
  expect(new Set(keys).size).toBe(1);

  expect(steps.isSending()).toBe(true);
  // As with the double start, `busy` is 'completing' before the second call looks at it.
  // `isSending` is therefore false right away, although the requests are still running.
  const ending = Promise.all([steps.end(), steps.end()]);
  // An organizer who leaves the page now isn't asked whether the audience may lose the broadcast.
  expect(steps.isSending()).toBe(false);
  await ending;
  expect(steps.broadcast.store.getState()).toMatchObject({ stopped: true, busy: undefined });
  expect(publisher.stop).toHaveBeenCalledTimes(1);
  expect(await requestsTo(complete)).toHaveLength(1);
});

test("doesn't start a broadcast that can't be resumed, and remembers one that the service hasn't ended yet", async () => {
  const { steps, publisher, onEndFailed } = openConsole({ broadcast_id: 3 });
  const userId = useAuthStore.getState().user!.id;
  // The saved pointer ties broadcast 3 to this device, while the service lists no broadcast and
  // answers the start with broadcast 4. The console must show the refusal instead of sending the
  // talk to a different broadcast.
  saveConferenceRecordingPointer(userId, { ...testTarget, broadcast_id: 3 });
  await scriptBroadcasts([], 9);
  await service.script(prepare, { body: { broadcastId: '4', sequence: 2 } });
  await steps.begin();
  const refusal = t('conference.record.recoveryUnavailable');
  expect(steps.broadcast.store.getState().lifecycleError).toBe(refusal);
  expect(publisher.start).not.toHaveBeenCalled();

  // Nothing is being recorded, but the broadcast counts as sent by this device, so
  // `#endForEverybody` writes the stop marker before the request. When the 503 arrives, it shows
  // the broadcast as stopped and doesn't call `onEndFailed`, because the request will be repeated.
  await service.script(complete, { status: 503 });
  await steps.end();
  expect(onEndFailed).not.toHaveBeenCalled();
  expect(steps.broadcast.store.getState()).toMatchObject({ stopped: true, busy: undefined });
  // A function, because the markers are read twice: one is expected after the failed end, none
  // after the next start has repeated the request.
  const stopMarkers = () =>
    Object.keys(localStorage).filter((key) => key.includes('broadcast-stop'));
  expect(stopMarkers()).toHaveLength(1);

  // Before the next broadcast starts, the failed request to end the earlier one is repeated.
  await service.script(complete, { body: { broadcastId: '3' } });
  await service.script(prepare, { body: { broadcastId: '4', sequence: 2 } });
  await steps.begin();
  expect(recorder()).toMatchObject({ phase: 'recording', conferenceTarget: { broadcast_id: 4 } });
  expect(stopMarkers()).toEqual([]);
  // One request was answered with 503 and one succeeded before broadcast 4 was started.
  expect(await requestsTo(complete)).toHaveLength(2);
});

// Each row gives the target, the request whose response is held back, and the number of broadcasts
// that must be ended. With `{}`, broadcast 3 exists only because of this start, so it is ended
// once. With `broadcast_id: 3`, it belongs to the other device and must not be ended at all.
test.each([
  ['the new broadcast is ended and the recording stays private', {}, prepare, 1],
  ['the broadcast of another device goes on', { broadcast_id: 3 }, joinMedia, 0],
])(
  'when the organizer leaves the console before the service answers the start, %s',
  async (_, chosen, call, ends) => {
    await scriptBroadcasts(ends ? [] : [theirs], 9);
    await service.script(call, { held: true, body: { broadcastId: '3', sequence: 1 } });
    await service.script(complete, { body: { broadcastId: '3' } });
    await service.script('POST *:detach-moment', { body: {} });
    const { steps, publisher } = openConsole(chosen);
    const starting = steps.begin();
    // Leaving the console is only meaningful once the request is under way. Without this wait, the
    // console could close before the start has asked the service anything.
    await expect.poll(() => requestsTo(call)).toHaveLength(1);
    closeConsole();
    // Starts a private recording while the old start still waits for its answer. When the answer
    // comes, `#show` ignores it because the output has been left. Otherwise the private recording
    // would get the target of the broadcast.
    recorder().setConferenceTarget();
    await recorder().startRecording();
    await service.release();
    await starting;
    expect(recorder()).toMatchObject({ phase: 'recording', conferenceTarget: undefined });
    expect(publisher.start).not.toHaveBeenCalled();
    expect(await requestsTo(complete)).toHaveLength(ends);
  },
);

test.each([
  ['the list of broadcasts', listBroadcasts, { broadcasts: {} }],
  ['the new broadcast', prepare, { broadcastId: '3', sequence: 1 }],
])('cancels a start that has waited too long for %s', async (_, call, body) => {
  await service.script(call, { held: true, body });
  await service.script(prepare, { body: { broadcastId: '3', sequence: 1 } });
  await service.script(complete, { body: { broadcastId: '3' } });
  const { steps, publisher } = openConsole();
  const starting = steps.begin();
  await expect.poll(() => requestsTo(call)).toHaveLength(1);
  // The clock jumps only after the request has arrived, when `begin` has already stored the real
  // time as `askedAt`. To the start, the answer seems to come 61 seconds after the click.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 61_000);
  await service.release();
  await starting;
  clock.mockRestore();
  expect(steps.broadcast.store.getState().lifecycleError).toBe(t('errors.askedLongAgo'));
  expect(publisher.start).not.toHaveBeenCalled();
  // One request is expected in both rows. Even when the list was the slow part, the broadcast is
  // still prepared before the start is cancelled, and it must not stay open without a sender.
  expect(await requestsTo(complete)).toHaveLength(1);
});

test('cancels a takeover if the microphone opens too late', async () => {
  await scriptBroadcasts([theirs], 9);
  const { mediaDevices } = navigator;
  // Bound and stored before the spy is installed. Without the binding, the browser would reject
  // the call, and a later lookup would find the mock and call it again.
  const openMicrophone = mediaDevices.getUserMedia.bind(mediaDevices);
  const later = Date.now() + 61_000;
  // The clock moves at the moment the microphone is requested, so everything before that step
  // still sees the real time.
  vi.spyOn(mediaDevices, 'getUserMedia').mockImplementationOnce((wanted) => {
    vi.spyOn(Date, 'now').mockReturnValue(later);
    return openMicrophone(wanted);
  });
  const { steps } = openConsole({ broadcast_id: 3 });
  await steps.begin();
  // The spy was created inside the mock above, so it is reached through `Date.now` itself. If the
  // microphone was never requested, `Date.now` isn't a mock and this line throws.
  vi.mocked(Date.now).mockRestore();
  expect(steps.broadcast.store.getState().lifecycleError).toBe(t('errors.askedLongAgo'));
  // The broadcast of the other device stays on the air.
  expect(await requestsTo(complete)).toEqual([]);
});

test("a stop request for an earlier recording doesn't end a broadcast that is opened later", async () => {
  // The request is already in the recorder when the console opens, so it can't be meant for
  // broadcast 3.
  writeRecorder({ authoritativeStopRequestId: 'an earlier one' });
  const { steps } = openConsole({ broadcast_id: 3 });
  steps.runAutomaticStep();
  // Reading the state without waiting is enough, because `end` would set `busy` before
  // `runAutomaticStep` returns.
  const { busy, stopped } = steps.broadcast.store.getState();
  expect({ busy, stopped }).toEqual({ busy: undefined, stopped: false });
  expect(await requestsTo(complete)).toEqual([]);
});

test('says that the session has changed if the service refuses a start', async () => {
  // `startFailure` treats this answer as a refusal and shows that the session has changed, not a
  // general error message.
  await service.script(prepare, { status: 400 });
  const { steps } = openConsole();
  await steps.begin();
  expect(steps.broadcast.state.lifecycleError).toBe(t('conference.record.sessionChanged'));
});

test.each([
  ['is open in the console', { broadcast_id: 3 }],
  ['has begun since the console was opened', {}],
])('asks before taking over a broadcast of another device that %s', async (_, chosen) => {
  const { steps, confirmTakeOver } = openConsole(chosen);
  await scriptBroadcasts([theirs], 2);
  // Only the first question is answered with no. The second start gets the default yes, ends
  // broadcast 3 and opens broadcast 4.
  confirmTakeOver.mockResolvedValueOnce(false);
  await steps.begin();
  expect(await requestsTo(prepare)).toEqual([]);

  await service.script(complete, { body: { broadcastId: '3' } });
  await service.script(prepare, { body: { broadcastId: '4', sequence: 2 } });
  await steps.begin();
  expect(await requestsTo(complete)).toHaveLength(1);
  // The service opens a separate broadcast, so the recording of the other device doesn't change.
  expect((await requestsTo(prepare)).at(-1)!.body).not.toHaveProperty('resumeBroadcastId');
  expect(recorder()).toMatchObject({ phase: 'recording', conferenceTarget: { broadcast_id: 4 } });
});

test('asks before starting a talk while another page of this device broadcasts a different one', async () => {
  const userId = useAuthStore.getState().user!.id;
  associateRecording(userId, { ...testTarget, session_id: 7, broadcast_id: 8 }, 'other');
  // Holds the lock of the recording 'other' with a promise that never settles, so the recording
  // looks as if another page were still running it. Awaiting the request would block the test
  // forever.
  void navigator.locks.request(`${recordingLock}other`, () => new Promise(() => {}));
  const listOther = (broadcast: object) =>
    service.script('GET *sessions/7/broadcasts', {
      body: { broadcasts: { broadcasts: [broadcast] } },
    });
  const open = { broadcastId: '8', sessionId: '7', sequence: 1, startedAt };
  const { steps, confirmSecondTalk } = openConsole();
  confirmSecondTalk.mockResolvedValueOnce(false);
  await listOther(open);
  await steps.begin();
  expect(confirmSecondTalk).toHaveBeenCalledTimes(1);
  expect(await requestsTo(prepare)).toEqual([]);

  // The lock is still held, so only `endedAt` differs from the first start. The count of questions
  // stays at 1, which shows that an ended broadcast needs no confirmation.
  await listOther({ ...open, endedAt: '2026-03-05T10:00:00Z' });
  await service.script(prepare, { body: { broadcastId: '3', sequence: 1 } });
  await steps.begin();
  expect(confirmSecondTalk).toHaveBeenCalledTimes(1);
  expect(recorder()).toMatchObject({ phase: 'recording', conferenceTarget: { broadcast_id: 3 } });
});

test("doesn't take over from another device without a microphone, a response from the service or a supported connection", async () => {
  const { steps } = openConsole({ broadcast_id: 3 });
  await scriptBroadcasts([theirs], 9);
  // Browsers reject `getUserMedia` with this error name when the user denies the microphone. The
  // start must fail before it touches the other device's broadcast.
  const refusal = new DOMException('', 'NotAllowedError');
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockRejectedValueOnce(refusal);
  await steps.begin();
  expect(steps.broadcast.store.getState()).toMatchObject({
    lifecycleError: t('errors.micDenied'),
    stopped: false,
  });
  await service.script(joinMedia, { status: 500 });
  await steps.begin();
  expect(steps.broadcast.store.getState()).toMatchObject({
    stopped: false,
    target: { broadcast_id: 3 },
  });
  // The access is valid for another minute and allows publishing, so the unknown protocol is the
  // only reason to refuse it.
  const endpoints = [{ protocol: 'unknown', url: 'https://localhost' }];
  const expiresAt = new Date(Date.now() + 60_000).toISOString();
  const cdnLive = {
    provider: 'CONFERENCE_CDN_PROVIDER_VOLCENGINE',
    streamName: 'talk',
    pushEndpoints: endpoints,
    playEndpoints: endpoints,
    expiresAt,
  };
  const access = { canPublish: true, expiresAt, cdnLive };
  await service.script(joinMedia, { body: { access } });
  await steps.begin();
  expect(steps.broadcast.store.getState()).toMatchObject({
    lifecycleError: t('conference.media.unsupported'),
    stopped: false,
  });
  // Covers all three failed starts. The broadcast of the other device may be ended only after the
  // microphone, the answer and the connection have proved usable.
  expect(await requestsTo(complete)).toEqual([]);
});

test('after failing to end the broadcast of another device, asks before taking it over', async () => {
  const { steps, onEndFailed, confirmTakeOver } = openConsole({ broadcast_id: 3 });
  await scriptBroadcasts([theirs], 9);
  await service.script(complete, { status: 503 });
  // This device neither records nor has sent broadcast 3, so no marker is written and nothing
  // repeats the request. The failure goes to `onEndFailed`, and the broadcast isn't shown as
  // stopped.
  await steps.end();
  expect(onEndFailed).toHaveBeenCalledTimes(1);
  confirmTakeOver.mockResolvedValueOnce(false);
  await steps.begin();
  expect(confirmTakeOver).toHaveBeenCalledTimes(1);
  expect(await requestsTo(prepare)).toEqual([]);
});

test.each([
  ['resumes after "Cancel"', false, 'recording'],
  ['ends after they confirm', true, 'idle'],
] as const)(
  "an interrupted broadcast doesn't reconnect while the organizer is asked whether to end it, and %s",
  async (_, isSure, phase) => {
    await scriptBroadcasts([], 9);
    await service.script(prepare, { body: { broadcastId: '3', sequence: 1 } });
    await service.script(complete, { body: { broadcastId: '3' } });
    const { steps, confirmEnd } = openConsole({ broadcast_id: 3 });
    // While the question is open, an entry arrives that says the broadcast goes on, which would
    // normally make the console resume it. `busy` must still be 'completing', since that holds
    // back automatic steps.
    confirmEnd.mockImplementationOnce(async () => {
      const target = { ...testTarget, broadcast_id: 3 };
      steps.broadcast.showEntry({ target, organizerName: '', goesOn: true });
      expect(steps.broadcast.store.getState().busy).toBe('completing');
      return isSure;
    });
    await steps.endWhenSure();
    // After "Cancel", `#whileBusy` clears `busy` and looks for missed changes, which starts the
    // recording with one `prepare` request. After a confirmation, there is one `complete` request
    // and no start.
    await expect.poll(() => recorder().phase).toBe(phase);
    expect(await requestsTo(prepare)).toHaveLength(isSure ? 0 : 1);
    expect(await requestsTo(complete)).toHaveLength(isSure ? 1 : 0);
  },
);

test('while idle, shows the broadcasts of others, and keeps showing the last one after its end', () => {
  const { steps } = openConsole();
  const update = (target: object) =>
    steps.broadcast.updateEntry({ target: { ...testTarget, ...target }, organizerName: '' });
  update({ broadcast_id: 3, broadcast_sequence: 1 });
  expect(steps.broadcast.store.getState()).toMatchObject({
    stopped: false,
    target: { broadcast_id: 3 },
  });
  // The entry now offers a new broadcast with sequence 2. The console marks the old one as stopped
  // but keeps its ID 3 and sequence 1 on display.
  update({ new_broadcast: true, broadcast_sequence: 2 });
  expect(steps.broadcast.store.getState()).toMatchObject({
    stopped: true,
    target: { broadcast_id: 3, broadcast_sequence: 1 },
  });
});

test('restores the translation languages when a session that was unpublished by mistake is published again', () => {
  const { conference_id, session_id } = testTarget;
  const userId = useAuthStore.getState().user!.id;
  writeConferenceTranslationLanguages(userId, conference_id, session_id, ['fr']);
  const { steps } = openConsole();
  // Unpublishing empties the languages in the recorder but not the choice saved for this user and
  // session, from which `updateEntry` restores 'fr'.
  steps.broadcast.showEntry(undefined, new Error('Unpublished'));
  expect(recorder().transcriptOutputLanguages).toEqual([]);
  steps.broadcast.updateEntry({ target: testTarget, organizerName: '' });
  expect(recorder().transcriptOutputLanguages).toEqual(['fr']);
});

test('uses a new key for another broadcast after an earlier start has failed', async () => {
  const { steps } = openConsole({ broadcast_id: 3 });
  await scriptBroadcasts([], 9);
  await service.script(prepare, { status: 503 });
  await steps.begin();
  // Broadcast 3 is over now, so the next start concerns a different broadcast. Reusing the key of
  // the failed start would make the two requests look like one.
  await endElsewhere();
  await service.script(prepare, { body: { broadcastId: '4', sequence: 2 } });
  await steps.begin();
  expect(recorder()).toMatchObject({ phase: 'recording', conferenceTarget: { broadcast_id: 4 } });
  // Only the `idempotency` part is compared, because other parts of the bodies could differ and
  // hide a reused key.
  const keys = (await requestsTo(prepare)).map(
    ({ body }) => (body as { idempotency: object }).idempotency,
  );
  expect(keys).toHaveLength(2);
  expect(keys[0]).not.toEqual(keys[1]);
});

test('stopping the recording outside the console also ends its broadcast', async () => {
  await service.script(prepare, { body: { broadcastId: '3', sequence: 1 } });
  await service.script(complete, { body: { broadcastId: '3' } });
  await openConsole().steps.begin();
  // The closed console no longer follows the recorder, so the request to end the broadcast has to
  // come from the recorder itself. `stopRecording` gets no 'console' argument here, unlike in
  // `#endForEverybody`, which sends the request on its own.
  closeConsole();
  recorder().stopRecording();
  await expect.poll(() => requestsTo(complete)).toHaveLength(1);
});

test.each([
  ['ends the broadcast', { endedAt: '2026-03-05T10:00:00Z' }],
  ['takes over', { resumable: false }],
])('when another device %s, the recording ends and is saved', async (_, change) => {
  await service.script(prepare, { body: { broadcastId: '3', sequence: 1 } });
  // Must be set before the start, so that the repeated checks of the broadcast wait for `checkNow`
  // and not for ten real seconds.
  const checkNow = holdWaits(10_000);
  const { steps, publisher } = openConsole();
  await steps.begin();
  await expect.poll(() => recorder().elapsed).toBeGreaterThan(0);
  // A failed request and an incomplete list don't end the recording. A failed completion is repeated.
  await service.script('GET *sessions/2/broadcasts', { status: 503 });
  await scriptBroadcasts([]);
  await scriptBroadcasts([{ ...theirs, ...change }], 2);
  await service.script(complete, { status: 503 });
  await service.script(complete, { body: { broadcastId: '3' } });
  // Lets the next check run on every poll. The checks then use up the scripted lists in order: the
  // 503, the empty list and finally the changed broadcast.
  const savedMomentId = () => {
    checkNow();
    return recorder().lastSavedMomentId;
  };
  await expect.poll(savedMomentId).toBeDefined();
  expect(steps.broadcast.state.stopped).toBe(true);
  expect(publisher.stop).toHaveBeenCalledTimes(1);
  expect(await requestsTo(complete)).toHaveLength(2);
});

test("shows that the broadcast is over if a takeover doesn't reach the audience", async () => {
  const { steps, publisher } = openConsole({ broadcast_id: 3 });
  vi.mocked(publisher.start).mockRejectedValue(new Error('No connection'));
  await scriptBroadcasts([theirs]);
  await service.script(complete, { body: { broadcastId: '3' } });
  await service.script(prepare, { body: { broadcastId: '4', sequence: 2 } });
  await steps.begin();
  // Broadcast 3 was ended before the publisher failed, so it can't be shown as running again. The
  // target also stays at 3 and doesn't move to broadcast 4, which nobody has seen.
  expect(steps.broadcast.store.getState()).toMatchObject({
    lifecycleError: t('conference.media.connectionFailed'),
    stopped: true,
    target: { broadcast_id: 3 },
  });
});

test('a failed start keeps the time at which the last broadcast ended', async () => {
  const { steps, publisher } = openConsole({ broadcast_id: 3 });
  await endElsewhere();
  // Read before the start, because the start replaces what the console shows. `begin` hands over
  // `stopped` and `stoppedAtMs` so that a failure can bring them back.
  const { stoppedAtMs } = steps.broadcast.state;
  vi.mocked(publisher.start).mockRejectedValue(new Error('No connection'));
  await service.script(prepare, { body: { broadcastId: '4', sequence: 2 } });
  await steps.begin();
  const lifecycleError = t('conference.media.connectionFailed');
  expect(steps.broadcast.state).toMatchObject({ lifecycleError, stopped: true, stoppedAtMs });
});

test('withdraws a new broadcast that never reached its audience, but keeps an earlier one that can be resumed', async () => {
  const { steps, publisher } = openConsole();
  vi.mocked(publisher.start).mockRejectedValue(new Error('No connection'));
  await scriptBroadcasts([], 9);
  await service.script(prepare, { body: { broadcastId: '3', sequence: 1 } }, 2);
  await service.script(complete, { body: { broadcastId: '3' } });
  await service.script('POST *:detach-moment', { body: {} });
  const failed = { lifecycleError: t('conference.media.connectionFailed'), busy: undefined };
  // The first start creates broadcast 3 itself. When the publisher fails, the broadcast is ended,
  // its ID leaves the target and the pointer is cleared, so nothing offers to resume it.
  await steps.begin();
  expect(steps.broadcast.store.getState()).toMatchObject({ ...failed, stopped: false });
  expect(steps.broadcast.store.getState().target).not.toHaveProperty('broadcast_id');
  expect(recorder()).toMatchObject({ phase: 'idle' });
  expect(await requestsTo(complete)).toHaveLength(1);
  expect(readConferenceRecordingPointer()).toBeUndefined();

  // Now broadcast 3 exists before the start. The same failure must leave its ID and pointer in
  // place, and the count of `complete` requests stays at 1.
  steps.broadcast.updateEntry({ target: { ...testTarget, broadcast_id: 3 }, organizerName: '' });
  await steps.begin();
  expect(steps.broadcast.store.getState()).toMatchObject({
    ...failed,
    target: { broadcast_id: 3 },
  });
  expect(await requestsTo(complete)).toHaveLength(1);
  expect(readConferenceRecordingPointer()).toMatchObject({ broadcast_id: 3 });
});

test("when the organizer returns, the recording resumes even if the audience can't be reached yet", async () => {
  await service.script(prepare, { body: { broadcastId: '3', sequence: 1 } });
  await openConsole().steps.begin();
  closeConsole();
  expect(recorder()).toMatchObject({ phase: 'paused' });

  // If the console is closed again at once, the recording stays paused.
  const glance = openConsole({ broadcast_id: 3 });
  // Begins to resume, and the console closes before this has finished. Once `busy` is cleared, the
  // recorder must neither record nor be about to resume.
  glance.steps.runAutomaticStep();
  closeConsole();
  await expect.poll(() => glance.steps.broadcast.store.getState().busy).toBeUndefined();
  expect(recorder()).toMatchObject({ phase: 'paused', resuming: false });

  const { steps, publisher } = openConsole({ broadcast_id: 3 });
  vi.mocked(publisher.start).mockRejectedValueOnce(new Error('No connection'));
  steps.runAutomaticStep();
  await expect.poll(() => steps.broadcast.store.getState().lifecycleError).toBeTruthy();
  expect(recorder()).toMatchObject({ phase: 'recording' });
  // The console doesn't connect again by itself, or it would never stop trying.
  writeRecorder({ isMuted: true });
  // Each write notifies the console, which then looks for an automatic step. The single call of
  // `start` shows that neither change caused another attempt.
  writeRecorder({ isMuted: false });
  expect(publisher.start).toHaveBeenCalledTimes(1);
  expect(publisher.recordingStream()).toBeUndefined();

  // `sendAgain` acts only while the output is in the state 'sending', so the failed connection
  // must not have changed that state.
  await steps.sendAgain();
  expect(steps.broadcast.store.getState().lifecycleError).toBeUndefined();
  expect(publisher.recordingStream()).toBeDefined();
});

test('after its page was lost, a broadcast resumes by itself only if it was running until a moment ago', async () => {
  await service.script(prepare, { body: { broadcastId: '3', sequence: 1 } });
  await openConsole().steps.begin();
  const userId = useAuthStore.getState().user!.id;
  const goesOn = () => wasOnAirRecently(userId, { ...testTarget, broadcast_id: 3 });
  expect(goesOn()).toBe(true);
  // Eleven minutes, or 660,000 milliseconds, is already too long ago for the broadcast to go on by
  // itself.
  const later = Date.now() + 11 * 60_000;
  const clock = vi.spyOn(Date, 'now').mockReturnValue(later);
  expect(goesOn()).toBe(false);
  clock.mockRestore();
  // The clock is real again, so the pause alone makes the answer false: a user who paused didn't
  // want to be on the air.
  recorder().pauseRecording();
  expect(goesOn()).toBe(false);
});

test.each([
  ['a pause before the console was left', undefined],
  ['a sleep of the device', 'sleep'],
  ['an absence of eleven minutes', 'absence'],
] as const)('stays off the air until the user resumes after %s', async (_, why) => {
  await service.script(prepare, { body: { broadcastId: '3', sequence: 1 } });
  const first = openConsole();
  await first.steps.begin();
  if (why !== 'absence') recorder().pauseRecording(why);
  if (why === 'sleep') expect(first.publisher.stop).toHaveBeenCalled();
  else closeConsole();
  // Closing the console has noted when the program ended. Moving that time back by 660,000
  // milliseconds imitates the absence without changing the clock for the rest of the page.
  if (why === 'absence') broadcastSound()!.programEndedAt! -= 11 * 60_000;
  const { steps, publisher } = why === 'sleep' ? first : openConsole({ broadcast_id: 3 });
  // After a sleep, the first console and its publisher are used again, and the call from the
  // original start would otherwise be counted.
  vi.mocked(publisher.start).mockClear();
  steps.runAutomaticStep();
  expect(publisher.start).not.toHaveBeenCalled();
  // Resuming changes the recorder, and the console that follows it then connects to the audience
  // once, without another call from the test.
  await recorder().resumeRecording();
  await expect.poll(() => publisher.start).toHaveBeenCalledTimes(1);
});

test('a microphone that was turned off in the console stays off on other pages until the user turns it on', async () => {
  await service.script(prepare, { body: { broadcastId: '3', sequence: 1 } });
  await openConsole().steps.begin();
  turnMicrophone(false);
  closeConsole();
  await recorder().resumeRecording();
  // Measures the sound that is really recorded. A flag such as `isMuted` could be right while the
  // microphone is still heard.
  const volume = () => loudness(currentTake()!.sound!.stream, 1500);
  await expect.poll(volume).toBe(0);
  // Unmuting a headset doesn't turn on a microphone that the user has turned off.
  writeRecorder({ isMuted: true });
  writeRecorder({ isMuted: false });
  expect(recordingStatus(recorder()).labelKey).toBe('microphone.muted');
  turnMicrophone(true);
  await expect.poll(volume).toBeGreaterThan(0.01);
  expect(recordingStatus(recorder()).labelKey).not.toBe('microphone.muted');
});

test("doesn't send a private recording to the audience", async () => {
  writeRecorder({ conferenceTarget: undefined, phase: 'recording' });
  const { steps, publisher } = openConsole({ broadcast_id: 3 });
  steps.runAutomaticStep();
  // The phase was only written and no recording was started, so it is set back by hand. The change
  // also notifies the console once more before the check that nothing was sent.
  writeRecorder({ phase: 'idle' });
  expect(publisher.start).not.toHaveBeenCalled();
});
