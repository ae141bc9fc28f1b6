import { service } from '#base/testing/service.ts';
import { skipWaits } from '#base/testing/skipWaits.ts';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { keepSources, readSources } from '#features/broadcast/publisher/keptSources.ts';
import type { ConferencePublisherHandle } from '#features/broadcast/publisher/publisherHandle.ts';
import { writeConferenceTranslationLanguages } from '#features/conference/translationChoice.ts';
import { loudness } from '#features/microphone/sources/testSound.ts';
import { showConferenceLoss } from '#features/recorderState/changes.ts';
import { completeRetainedBroadcast } from '#features/recorderState/conference/broadcastCompletion.ts';
import { mediaLosses } from '#features/recorderState/conference/mediaLosses.ts';
import {
  readConferenceRecordingPointer,
  saveConferenceRecordingPointer,
} from '#features/recorderState/conference/recoveryPointer.ts';
import { currentTake } from '#features/recorderState/currentTake.ts';
import { isRecording } from '#features/recorderState/phase.ts';
import { recordingStatus } from '#features/recorderState/recordingStatus.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { registerRecorderActions } from '#features/recorderState/actions.ts';
import { turnMicrophone } from '#features/recorderState/turnMicrophone.ts';
import { recorderActions } from '#features/recording/recorderActions.ts';
import { testTarget } from '#models/conferences/testTarget.ts';
import { t } from '#i18n/texts.ts';
import { HttpFailure } from '#transport/http/httpFailure.ts';
import { BroadcastSteps } from './broadcastSteps.ts';
import { wasOnAirRecently } from './wasOnAirRecently.ts';

registerRecorderActions(async () => recorderActions);

const recorder = useRecorderStore.getState;
const prepare = 'POST /organizer/conferences/1/sessions/2/broadcasts:prepare';
const joinMedia = 'POST /organizer/conferences/1/sessions/2:join-media';
const complete = 'POST /organizer/conferences/1/sessions/2/broadcasts/3:complete';

/** Sends what it hears to nobody. */
function testPublisher(): ConferencePublisherHandle {
  let heard: MediaStream | undefined;
  return {
    start: vi.fn(async (_, microphone) => {
      heard = microphone;
    }),
    stop: vi.fn(() => {
      heard = undefined;
    }),
    leaveAudience: vi.fn(),
    recordingStream: () => heard,
  };
}

let closeConsole = () => {};

function openConsole(chosen: object = {}) {
  const publisher = testPublisher();
  const onEndFailed = vi.fn();
  const confirmTakeOver = vi.fn(async () => true);
  const confirmEnd = vi.fn(async () => true);
  const steps = new BroadcastSteps({
    leaveTranscript() {},
    onEndFailed,
    confirmTakeOver,
    confirmEnd,
  });
  steps.connectPublisher(publisher);
  closeConsole = steps.open();
  steps.take({ target: { ...testTarget, ...chosen }, organizerName: '' });
  return { steps, publisher, onEndFailed, confirmTakeOver, confirmEnd };
}

const startedAt = '2026-03-05T09:00:00Z';

const theirs = { broadcastId: '3', sessionId: '2', sequence: 1, startedAt, resumable: true };

/** What the service lists of the session the next times. */
const scriptBroadcasts = (broadcasts: object[], times = 1) =>
  service.script('GET *sessions/2/broadcasts', { body: { broadcasts: { broadcasts } } }, times);

const asked = async (call: string) =>
  (await service.requests()).filter((request) => request.call.endsWith(call.split(' ')[1]!));

/** Another page of the application ends the broadcast. */
async function endElsewhere(): Promise<void> {
  await service.script(complete, { body: { broadcastId: '3' } });
  const userId = useAuthStore.getState().user!.id;
  await completeRetainedBroadcast(userId, { ...testTarget, broadcast_id: 3 });
}

beforeEach(async () => {
  localStorage.clear();
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  await service.script('POST *:attach-moment', { body: {} }, 9);
  // Browsers play nothing before the user has done something.
  await userEvent.click(document.body);
});

afterEach(async () => {
  closeConsole();
  recorder().stopRecording('console');
  await expect.poll(() => recorder().phase).not.toBe('stopping');
});

test('a broadcast is opened under one key, however often that fails, and ended once', async () => {
  const { steps, publisher } = openConsole();
  [500, 1500, 3000].forEach(skipWaits);
  await service.script(prepare, { status: 500 }, 4);
  await service.script(prepare, { body: { broadcastId: '3', sequence: 1 } });
  await service.script(complete, { body: { broadcastId: '3' } });
  await steps.begin();
  expect(steps.store.getState().lifecycleError).toBeTruthy();
  expect(publisher.start).not.toHaveBeenCalled();

  await Promise.all([steps.begin(), steps.begin()]);
  expect(recorder()).toMatchObject({ phase: 'recording', conferenceTarget: { broadcast_id: 3 } });
  const keys = (await asked(prepare)).map(({ body }) => JSON.stringify(body));
  expect(keys).toHaveLength(5);
  expect(new Set(keys).size).toBe(1);

  await Promise.all([steps.end(), steps.end()]);
  expect(steps.store.getState()).toMatchObject({ stopped: true, busy: undefined });
  expect(publisher.stop).toHaveBeenCalledTimes(1);
  expect(await asked(complete)).toHaveLength(1);
});

test('what cannot go on starts nothing, and a broadcast whose end is not heard stays to be ended', async () => {
  const { steps, publisher, onEndFailed } = openConsole({ broadcast_id: 3 });
  const userId = useAuthStore.getState().user!.id;
  saveConferenceRecordingPointer(userId, { ...testTarget, broadcast_id: 3 });
  await scriptBroadcasts([], 9);
  await service.script(prepare, { body: { broadcastId: '4', sequence: 2 } });
  await steps.begin();
  const refusal = t('conference.record.recoveryUnavailable');
  expect(steps.store.getState().lifecycleError).toBe(refusal);
  expect(publisher.start).not.toHaveBeenCalled();

  await service.script(complete, { status: 503 });
  await steps.end();
  expect(onEndFailed).not.toHaveBeenCalled();
  expect(steps.store.getState()).toMatchObject({ stopped: true, busy: undefined });
  const stopMarkers = () =>
    Object.keys(localStorage).filter((key) => key.includes('broadcast-stop'));
  expect(stopMarkers()).toHaveLength(1);

  // The next one begins once the service has heard of that.
  await service.script(complete, { body: { broadcastId: '3' } });
  await service.script(prepare, { body: { broadcastId: '4', sequence: 2 } });
  await steps.begin();
  expect(recorder()).toMatchObject({ phase: 'recording', conferenceTarget: { broadcast_id: 4 } });
  expect(stopMarkers()).toEqual([]);
  expect(await asked(complete)).toHaveLength(2);
});

test.each([
  ['records for themselves', {}, prepare, 1],
  ['leaves another device on the air', { broadcast_id: 3 }, joinMedia, 0],
])('who leaves the console before the start is answered %s', async (_, chosen, call, ends) => {
  await scriptBroadcasts(ends ? [] : [theirs], 9);
  await service.script(call, { held: true, body: { broadcastId: '3', sequence: 1 } });
  await service.script(complete, { body: { broadcastId: '3' } });
  await service.script('POST *:detach-moment', { body: {} });
  const { steps, publisher } = openConsole(chosen);
  const starting = steps.begin();
  await expect.poll(() => asked(call)).toHaveLength(1);
  closeConsole();
  recorder().setConferenceTarget();
  await recorder().startRecording();
  await service.release();
  await starting;
  expect(recorder()).toMatchObject({ phase: 'recording', conferenceTarget: undefined });
  expect(publisher.start).not.toHaveBeenCalled();
  expect(await asked(complete)).toHaveLength(ends);
});

test.each([
  [
    'to learn of others',
    'GET /organizer/conferences/1/sessions/2/broadcasts',
    { broadcasts: {} },
    0,
  ],
  ['to be opened', prepare, { broadcastId: '3', sequence: 1 }, 1],
])(
  'a start that has waited %s for too long puts nobody on the air',
  async (_, call, body, ends) => {
    await service.script(call, { held: true, body });
    await service.script(complete, { body: { broadcastId: '3' } });
    const { steps, publisher } = openConsole();
    const starting = steps.begin();
    await expect.poll(() => asked(call)).toHaveLength(1);
    const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 61_000);
    await service.release();
    await starting;
    clock.mockRestore();
    expect(steps.store.getState().lifecycleError).toBe(t('errors.askedLongAgo'));
    expect(publisher.start).not.toHaveBeenCalled();
    expect(await asked(complete)).toHaveLength(ends);
  },
);

test.each([
  ['begins', {}, []],
  ['takes over', { broadcast_id: 3 }, [theirs]],
])('whoever %s, and is heard only much later, is not on the air', async (_, chosen, open) => {
  await scriptBroadcasts(open, 9);
  await service.script(complete, { body: { broadcastId: '3' } });
  await service.script(prepare, { body: { broadcastId: '4', sequence: 2 } });
  const { mediaDevices } = navigator;
  const openMicrophone = mediaDevices.getUserMedia.bind(mediaDevices);
  const later = Date.now() + 61_000;
  vi.spyOn(mediaDevices, 'getUserMedia').mockImplementationOnce((wanted) => {
    vi.spyOn(Date, 'now').mockReturnValue(later);
    return openMicrophone(wanted);
  });
  const { steps, publisher } = openConsole(chosen);
  await steps.begin();
  vi.mocked(Date.now).mockRestore();
  expect(steps.store.getState().lifecycleError).toBe(t('errors.askedLongAgo'));
  expect(publisher.start).not.toHaveBeenCalled();
  // A talk that runs stays on the air.
  expect([...(await asked(prepare)), ...(await asked(complete))]).toEqual([]);
});

test('a recording that the service has ended takes no broadcast with it that is opened later', async () => {
  writeRecorder({ authoritativeStopRequestId: 'an earlier one' });
  const { steps } = openConsole({ broadcast_id: 3 });
  steps.follow();
  const { busy, stopped } = steps.store.getState();
  expect({ busy, stopped }).toEqual({ busy: undefined, stopped: false });
  expect(await asked(complete)).toEqual([]);
});

test('who is refused learns what another organizer has done meanwhile', async () => {
  const { steps } = openConsole({ new_broadcast: true });
  const theirs = { broadcastId: '4', sessionId: '2', sequence: 1, startedAt, live: true };
  await service.script(prepare, { status: 400 }, 2);
  // They begin at the same moment.
  await scriptBroadcasts([]);
  await scriptBroadcasts([theirs]);
  await steps.begin();
  expect(steps.store.getState()).toMatchObject({
    lifecycleError: t('conference.record.alreadyLive'),
    target: { broadcast_id: 4 },
  });

  const endedAt = '2026-03-05T10:00:00Z';
  await scriptBroadcasts([{ ...theirs, live: false, endedAt }], 2);
  await steps.begin();
  expect(steps.store.getState()).toMatchObject({ lifecycleError: undefined, stopped: true });
});

test.each([
  ['is open in the console', { broadcast_id: 3 }],
  ['has begun since the console was opened', {}],
])(
  'a broadcast of another device that %s is taken over only after a question',
  async (_, chosen) => {
    const { steps, confirmTakeOver } = openConsole(chosen);
    await scriptBroadcasts([theirs], 2);
    confirmTakeOver.mockResolvedValueOnce(false);
    await steps.begin();
    expect(await asked(prepare)).toEqual([]);

    await service.script(complete, { body: { broadcastId: '3' } });
    await service.script(prepare, { body: { broadcastId: '4', sequence: 2 } });
    await steps.begin();
    expect(await asked(complete)).toHaveLength(1);
    // In a broadcast of its own: the recording of the other device stays what it is.
    expect((await asked(prepare)).at(-1)!.body).not.toHaveProperty('resumeBroadcastId');
    expect(recorder()).toMatchObject({ phase: 'recording', conferenceTarget: { broadcast_id: 4 } });
  },
);

test('who hears nothing, does not reach the service or has no way to send leaves another device on the air', async () => {
  const { steps } = openConsole({ broadcast_id: 3 });
  await scriptBroadcasts([theirs], 9);
  const refusal = new DOMException('', 'NotAllowedError');
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockRejectedValueOnce(refusal);
  await steps.begin();
  expect(steps.store.getState()).toMatchObject({
    lifecycleError: t('errors.micDenied'),
    stopped: false,
  });
  await service.script(joinMedia, { status: 500 });
  await steps.begin();
  expect(steps.store.getState()).toMatchObject({ stopped: false, target: { broadcast_id: 3 } });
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
  expect(steps.store.getState()).toMatchObject({
    lifecycleError: t('conference.media.unsupported'),
    stopped: false,
  });
  expect(await asked(complete)).toEqual([]);
});

test('who fails to end the broadcast of another device does not send it, either', async () => {
  const { steps, onEndFailed, confirmTakeOver } = openConsole({ broadcast_id: 3 });
  await scriptBroadcasts([theirs], 9);
  await service.script(complete, { status: 503 });
  await steps.end();
  expect(onEndFailed).toHaveBeenCalledTimes(1);
  confirmTakeOver.mockResolvedValueOnce(false);
  await steps.begin();
  expect(confirmTakeOver).toHaveBeenCalledTimes(1);
  expect(await asked(prepare)).toEqual([]);
});

test.each([
  ['goes on after "Cancel"', false, 'recording'],
  ['ends once that is confirmed', true, 'idle'],
] as const)(
  'a broadcast that was interrupted waits while its organizer is asked whether to end it, and %s',
  async (_, isSure, phase) => {
    await scriptBroadcasts([], 9);
    await service.script(prepare, { body: { broadcastId: '3', sequence: 1 } });
    await service.script(complete, { body: { broadcastId: '3' } });
    const { steps, confirmEnd } = openConsole({ broadcast_id: 3 });
    confirmEnd.mockImplementationOnce(async () => {
      const target = { ...testTarget, broadcast_id: 3 };
      steps.take({ target, organizerName: '', goesOn: true });
      expect(steps.store.getState().busy).toBe('completing');
      return isSure;
    });
    await steps.endWhenSure();
    await expect.poll(() => recorder().phase).toBe(phase);
    expect(await asked(prepare)).toHaveLength(isSure ? 0 : 1);
    expect(await asked(complete)).toHaveLength(isSure ? 1 : 0);
  },
);

test('an idle console follows the broadcasts of others, and keeps the last one in sight', () => {
  const { steps } = openConsole();
  const renew = (target: object) =>
    steps.renew({ target: { ...testTarget, ...target }, organizerName: '' });
  renew({ broadcast_id: 3, broadcast_sequence: 1 });
  expect(steps.store.getState()).toMatchObject({ stopped: false, target: { broadcast_id: 3 } });
  renew({ new_broadcast: true, broadcast_sequence: 2 });
  expect(steps.store.getState()).toMatchObject({
    stopped: true,
    target: { broadcast_id: 3, broadcast_sequence: 1 },
  });
});

test('a session that was taken back by mistake is translated as before once it returns', () => {
  const { conference_id, session_id } = testTarget;
  const userId = useAuthStore.getState().user!.id;
  writeConferenceTranslationLanguages(userId, conference_id, session_id, ['fr']);
  const { steps } = openConsole();
  steps.take(undefined, new Error('Taken back'));
  expect(recorder().transcriptOutputLanguages).toEqual([]);
  steps.renew({ target: testTarget, organizerName: '' });
  expect(recorder().transcriptOutputLanguages).toEqual(['fr']);
});

test('another broadcast is opened under another key than the one that failed', async () => {
  const { steps } = openConsole({ broadcast_id: 3 });
  await scriptBroadcasts([], 9);
  await service.script(prepare, { status: 503 });
  await steps.begin();
  await endElsewhere();
  await service.script(prepare, { body: { broadcastId: '4', sequence: 2 } });
  await steps.begin();
  expect(recorder()).toMatchObject({ phase: 'recording', conferenceTarget: { broadcast_id: 4 } });
  const keys = (await asked(prepare)).map(
    ({ body }) => (body as { idempotency: object }).idempotency,
  );
  expect(keys).toHaveLength(2);
  expect(keys[0]).not.toEqual(keys[1]);
});

test('a recording that is stopped away from its console takes its broadcast with it', async () => {
  await service.script(prepare, { body: { broadcastId: '3', sequence: 1 } });
  await service.script(complete, { body: { broadcastId: '3' } });
  await openConsole().steps.begin();
  closeConsole();
  recorder().stopRecording();
  await expect.poll(() => asked(complete)).toHaveLength(1);
});

test('who is taken over records on, and does not come back to the audience', async () => {
  await service.script(prepare, { body: { broadcastId: '3', sequence: 1 } });
  const { steps } = openConsole();
  await steps.begin();
  showConferenceLoss('takenOver');
  expect(steps.store.getState()).toMatchObject({ stopped: true });
  expect(recorder()).toMatchObject({ phase: 'recording' });
  // What is recorded goes on until the next broadcast hears something.
  const busy = new DOMException('', 'NotReadableError');
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockRejectedValueOnce(busy);
  await steps.begin();
  expect(steps.store.getState().lifecycleError).toBe(t('errors.micBusy'));
  expect(recorder()).toMatchObject({ phase: 'recording' });
  expect(await asked(prepare)).toHaveLength(1);
  closeConsole();
  expect(recorder()).toMatchObject({ phase: 'recording' });

  const back = openConsole({ broadcast_id: 3 });
  back.steps.follow();
  expect(back.publisher.start).not.toHaveBeenCalled();
  await back.steps.end();
  expect(isRecording(recorder())).toBe(false);
  expect(await asked(complete)).toEqual([]);

  // Later the other device ends it.
  const target = { ...testTarget, new_broadcast: true as const, broadcast_sequence: 3 };
  back.steps.renew({ target, organizerName: '' });
  expect(recorder().conferenceLoss).toBe('offAir');
});

test('whoever was shut out goes live again with one press once they are let in, and records until then', async () => {
  await service.script(prepare, { body: { broadcastId: '3', sequence: 1 } });
  const { steps, confirmTakeOver } = openConsole();
  await steps.begin();
  // Two looks, a start, and the question what others have done.
  await service.script('GET *sessions/2/broadcasts', { status: 404 }, 4);
  const look = () => {
    mediaLosses.tell();
    return recorder().conferenceLoss;
  };
  await expect.poll(look).toBe('shutOut');
  await steps.begin();
  expect(steps.store.getState().lifecycleError).toBe(t('conference.manage.notOrganizer'));
  expect(recorder()).toMatchObject({ phase: 'recording', conferenceTarget: { broadcast_id: 3 } });

  await scriptBroadcasts([theirs]);
  await service.script(complete, { body: { broadcastId: '3' } });
  await service.script(prepare, { body: { broadcastId: '4', sequence: 2 } });
  await steps.begin();
  expect(confirmTakeOver).not.toHaveBeenCalled();
  const heard = { phase: 'recording', conferenceLoss: undefined };
  expect(recorder()).toMatchObject({ ...heard, conferenceTarget: { broadcast_id: 4 } });
});

test('whoever has lost their audience to a colleague, and comes to the console, takes over only if they say so', async () => {
  writeRecorder({ phase: 'recording', conferenceTarget: testTarget, conferenceLoss: 'takenOver' });
  const { steps, confirmTakeOver } = openConsole({ broadcast_id: 3 });
  confirmTakeOver.mockResolvedValue(false);
  await scriptBroadcasts([theirs]);
  await steps.begin();
  writeRecorder({ phase: 'idle', conferenceLoss: undefined });
  expect(confirmTakeOver).toHaveBeenCalledTimes(1);
  expect(await asked(complete)).toEqual([]);
});

test('whoever takes over and reaches nobody is shown that the broadcast is over', async () => {
  const { steps, publisher } = openConsole({ broadcast_id: 3 });
  vi.mocked(publisher.start).mockRejectedValue(new Error('No road'));
  await scriptBroadcasts([theirs]);
  await service.script(complete, { body: { broadcastId: '3' } });
  await service.script(prepare, { body: { broadcastId: '4', sequence: 2 } });
  await steps.begin();
  expect(steps.store.getState()).toMatchObject({
    lifecycleError: t('conference.media.connectionFailed'),
    stopped: true,
    target: { broadcast_id: 3 },
  });
});

test('a broadcast that never reached its audience is taken back, while one that did can go on', async () => {
  const { steps, publisher } = openConsole();
  vi.mocked(publisher.start).mockRejectedValue(new Error('No road'));
  await scriptBroadcasts([], 9);
  await service.script(prepare, { body: { broadcastId: '3', sequence: 1 } }, 2);
  await service.script(complete, { body: { broadcastId: '3' } });
  await service.script('POST *:detach-moment', { body: {} });
  const failed = { lifecycleError: t('conference.media.connectionFailed'), busy: undefined };
  await steps.begin();
  expect(steps.store.getState()).toMatchObject({ ...failed, stopped: false });
  expect(steps.store.getState().target).not.toHaveProperty('broadcast_id');
  expect(recorder()).toMatchObject({ phase: 'idle' });
  expect(await asked(complete)).toHaveLength(1);
  expect(readConferenceRecordingPointer()).toBeUndefined();

  steps.renew({ target: { ...testTarget, broadcast_id: 3 }, organizerName: '' });
  await steps.begin();
  expect(steps.store.getState()).toMatchObject({ ...failed, target: { broadcast_id: 3 } });
  expect(await asked(complete)).toHaveLength(1);
  expect(readConferenceRecordingPointer()).toMatchObject({ broadcast_id: 3 });
});

test('an organizer who comes back is recorded at once, and seen as soon as that is possible', async () => {
  await service.script(prepare, { body: { broadcastId: '3', sequence: 1 } });
  await openConsole().steps.begin();
  closeConsole();
  expect(recorder()).toMatchObject({ phase: 'paused' });

  // One who only looks in stays paused.
  const glance = openConsole({ broadcast_id: 3 });
  glance.steps.follow();
  closeConsole();
  await expect.poll(() => glance.steps.store.getState().busy).toBeUndefined();
  expect(recorder()).toMatchObject({ phase: 'paused', resuming: false });

  const { steps, publisher } = openConsole({ broadcast_id: 3 });
  vi.mocked(publisher.start).mockRejectedValueOnce(new Error('No road'));
  steps.follow();
  await expect.poll(() => steps.store.getState().lifecycleError).toBeTruthy();
  expect(recorder()).toMatchObject({ phase: 'recording' });
  expect(publisher.recordingStream()).toBeUndefined();

  await steps.sendAgain();
  expect(steps.store.getState().lifecycleError).toBeUndefined();
  expect(publisher.recordingStream()).toBeDefined();
});

test('only a broadcast that ran until a moment ago goes on by itself after its page was lost', async () => {
  await service.script(prepare, { body: { broadcastId: '3', sequence: 1 } });
  await openConsole().steps.begin();
  const userId = useAuthStore.getState().user!.id;
  const goesOn = () => wasOnAirRecently(userId, { ...testTarget, broadcast_id: 3 });
  expect(goesOn()).toBe(true);
  const later = Date.now() + 11 * 60_000;
  const clock = vi.spyOn(Date, 'now').mockReturnValue(later);
  expect(goesOn()).toBe(false);
  clock.mockRestore();
  recorder().pauseRecording();
  expect(goesOn()).toBe(false);
});

test.each([
  ['goes on', { broadcast_id: 3 }, true, 'recording'],
  ['has been ended', { new_broadcast: true, broadcast_sequence: 2 }, false, 'idle'],
] as const)(
  'once the service answers again, a broadcast that lost its page and then its network %s',
  async (_, found, goesOn, phase) => {
    await scriptBroadcasts([], 9);
    await service.script(prepare, { body: { broadcastId: '3', sequence: 1 } }, 2);
    const { steps, publisher } = openConsole();
    vi.mocked(publisher.start).mockRejectedValueOnce(new HttpFailure('Lost', 'ERR_NETWORK'));
    const target = { ...testTarget, broadcast_id: 3 };
    steps.take({ target, organizerName: '', goesOn: true });
    const state = steps.store.getState;
    const lifecycleError = t('common.networkError');
    await expect.poll(state).toMatchObject({ lifecycleError, busy: undefined });
    steps.renew({ target: { ...testTarget, ...found }, organizerName: '', goesOn });
    await expect.poll(() => recorder().phase).toBe(phase);
    expect(state()).toMatchObject({ lifecycleError: undefined, stopped: !goesOn });
    expect(recorder().error).toBeUndefined();
  },
);

test.each([
  ['was paused before its console was left', undefined, true],
  ['has slept', 'sleep', false],
] as const)('a broadcast that %s is off the air until somebody goes on', async (_, why, leaves) => {
  await service.script(prepare, { body: { broadcastId: '3', sequence: 1 } });
  const first = openConsole();
  await first.steps.begin();
  keepSources({ hasCamera: true }, 3);
  recorder().pauseRecording(why);
  if (leaves) closeConsole();
  else expect(first.publisher.stop).toHaveBeenCalled();
  const { steps, publisher } = leaves ? openConsole({ broadcast_id: 3 }) : first;
  vi.mocked(publisher.start).mockClear();
  steps.follow();
  expect(publisher.start).not.toHaveBeenCalled();
  await recorder().resumeRecording();
  await expect.poll(() => publisher.start).toHaveBeenCalledTimes(1);
  expect(readSources(3).hasCamera).toBe(leaves);
});

test('a microphone that was turned off in the console stays so on other pages, until it is turned on', async () => {
  await service.script(prepare, { body: { broadcastId: '3', sequence: 1 } });
  await openConsole().steps.begin();
  turnMicrophone(false);
  closeConsole();
  await recorder().resumeRecording();
  const heard = () => loudness(currentTake()!.sound!.stream, 1500);
  await expect.poll(heard).toBe(0);
  // A headset that is muted, and heard again, does not speak for its user.
  writeRecorder({ isMuted: true });
  writeRecorder({ isMuted: false });
  expect(recordingStatus(recorder()).labelKey).toBe('microphone.muted');
  turnMicrophone(true);
  await expect.poll(heard).toBeGreaterThan(0.01);
  expect(recordingStatus(recorder()).labelKey).not.toBe('microphone.muted');
});

test('the audience hears nothing of a recording that its organizer makes for themselves', async () => {
  writeRecorder({ conferenceTarget: undefined, phase: 'recording' });
  const { steps, publisher } = openConsole({ broadcast_id: 3 });
  steps.follow();
  writeRecorder({ phase: 'idle' });
  expect(publisher.start).not.toHaveBeenCalled();
});
