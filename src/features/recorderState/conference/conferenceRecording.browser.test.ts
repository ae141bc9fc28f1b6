/*
 * Follows a conference broadcast on this device from its attachment to a session until the service
 * has confirmed its end. The tests script the answers of a test service, call the real functions,
 * and then compare the requests, the stored markers and the recorder's state. Local storage and
 * the service are reset before each test, and user 7 is signed in, because completing a broadcast
 * is refused for anybody else.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test, vi } from 'vitest';
import { useAuthStore } from '#features/account/session/authStore.ts';
import type { User } from '#features/account/user/user.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { useRecorderStore, writeRecorder } from '../recorderStore.ts';
import { attachConferenceMoment } from './attachMoment.ts';
import {
  completeBroadcast,
  onBroadcastCompleted,
  completeStoppedBroadcasts,
} from './broadcastCompletion.ts';
import { isBroadcastEnded, markBroadcastStopped } from './broadcastMarkers.ts';
import {
  hasConferenceRecordingPointer,
  readConferenceRecordingPointer,
  saveConferenceRecordingPointer,
} from './recoveryPointer.ts';
import { findShownBroadcast, knownBroadcast } from './shownBroadcast.ts';
import { testTarget } from '#models/conferences/testTarget.ts';

/**
 * `testTarget` names no broadcast, so tests that need a broadcast found by lookup use it directly.
 * This copy has a fixed one, which markers and completion require.
 */
const target = { ...testTarget, broadcast_id: 3 };

const completion = '/organizer/conferences/1/sessions/2/broadcasts/*:complete';

beforeEach(async () => {
  localStorage.clear();
  await service.reset();
  storeTokens(await service.signIn());
  // The id must match the user id passed to `completeBroadcast`, which otherwise throws before it
  // sends a request.
  useAuthStore.setState({ authed: true, user: { id: 7 } as User });
});

const completions = async () =>
  (await service.requests()).filter(({ path }) => path.endsWith(':complete')).length;

test('a stored reference to a recording is valid for one day, for its user and session only', () => {
  const day = 24 * 60 * 60 * 1000;
  saveConferenceRecordingPointer(7, target, 1000);
  expect(hasConferenceRecordingPointer(7, 1, 2, 1000 + day)).toBe(true);
  expect(hasConferenceRecordingPointer(8, 1, 2, 1000)).toBe(false);
  expect(hasConferenceRecordingPointer(7, 1, 3, 1000)).toBe(false);
  // One millisecond past the day, the reference is expired. The next read asks with a time within
  // the day and still expects nothing, so reading an expired reference must also remove it.
  expect(readConferenceRecordingPointer(1001 + day)).toBeUndefined();
  expect(readConferenceRecordingPointer(1000)).toBeUndefined();
});

test('completes an ended broadcast once, even if two callers ask for it at the same time', async () => {
  const completed = vi.fn();
  const stop = onBroadcastCompleted(7, target, completed);
  saveConferenceRecordingPointer(7, target);
  markBroadcastStopped(7, target);
  await service.script(`POST ${completion}`, { body: { broadcastId: '3' } });
  // Both calls use the same marker key, so they share one request. The second call still finds the
  // marker, because it is removed only after the service has answered.
  await Promise.all([completeBroadcast(7, target), completeStoppedBroadcasts(7, target)]);
  expect(await completions()).toBe(1);
  expect(completed).toHaveBeenCalledTimes(1);
  expect(isBroadcastEnded(7, target)).toBe(true);
  expect(readConferenceRecordingPointer()).toBeUndefined();

  // The marker is gone, so nothing is left to complete. With a session, the stored id of its ended
  // broadcast is enough for `true`.
  expect(await completeStoppedBroadcasts(7)).toBe(false);
  expect(await completeStoppedBroadcasts(7, target)).toBe(true);
  stop();
});

test('completes a broadcast despite a damaged entry beside it, and leaves those of another user alone', async () => {
  // The value can't be read as a broadcast, so it is deleted and skipped instead of stopping the
  // others from being completed.
  localStorage.setItem('vorlane:conference-broadcast-stop:7:1:2:4', 'damaged');
  markBroadcastStopped(7, target);
  // 77 begins with the same digit as 7, so this entry would be picked up if the search for keys
  // ignored where the user id ends.
  markBroadcastStopped(77, target);
  // Two answers are ready, so a mistaken second request would succeed and show up in the count at
  // the end.
  await service.script(`POST ${completion}`, { body: { broadcastId: '3' } }, 2);
  expect(await completeStoppedBroadcasts(7)).toBe(true);
  expect(isBroadcastEnded(7, target)).toBe(true);
  expect(await completeStoppedBroadcasts(7)).toBe(false);
  expect(isBroadcastEnded(77, target)).toBe(false);
  await expect(completeBroadcast(77, target)).rejects.toThrow('Broadcast owner changed');
  expect(await completions()).toBe(1);
});

test('treats a broadcast that the service no longer knows as over, and throws on any other failure', async () => {
  markBroadcastStopped(7, target);
  await service.script(`POST ${completion}`, { status: 503 });
  // The failure leaves the stop marker in place. That is why the next call finds the broadcast
  // again and can finish it with the 404.
  await expect(completeStoppedBroadcasts(7, target)).rejects.toMatchObject({
    response: { status: 503 },
  });
  await service.script(`POST ${completion}`, { status: 404 });
  expect(await completeStoppedBroadcasts(7, target)).toBe(true);
  expect(isBroadcastEnded(7, target)).toBe(true);
});

test('does not complete a broadcast if its user signs out during the request', async () => {
  markBroadcastStopped(7, target);
  await service.script(`POST ${completion}`, { held: true, body: { broadcastId: '3' } });
  const completing = completeBroadcast(7, target);
  // Waits until the request has reached the service, so that the sign-out interrupts a request
  // that is under way.
  await expect.poll(completions).toBe(1);
  resetSession();
  await Promise.all([expect(completing).rejects.toThrow(), service.release()]);
  expect(isBroadcastEnded(7, target)).toBe(false);
  // The marker survives the aborted request, so the end of the broadcast can be reported later.
  expect(localStorage.getItem('vorlane:conference-broadcast-stop:7:1:2:3')).not.toBeNull();
});

test('does not attach a private recording to a session that was chosen later', async () => {
  writeRecorder({ conferenceTarget: target, conferenceAttachStatus: 'idle' });
  // Without a target, the function returns before it touches the state, although the store already
  // holds a session.
  await attachConferenceMoment(5, undefined);
  expect(useRecorderStore.getState().conferenceAttachStatus).toBe('idle');
});

/**
 * Scripts the session's list of broadcasts with a single live one. A higher `sequence` stands for
 * a later broadcast that has taken over.
 */
const showLive = (broadcastId: string, sequence: number) => {
  const startedAt = '2026-03-05T09:00:00Z';
  const broadcast = { broadcastId, sessionId: '2', sequence, startedAt, live: true };
  const body = { broadcasts: { broadcasts: [broadcast] } };
  return service.script('GET *sessions/2/broadcasts', { body });
};

test('keeps a recording in the broadcast that was opened for it, even after another device has taken over', async () => {
  await showLive('3', 1);
  expect(await findShownBroadcast(testTarget, 5)).toBe(3);
  await showLive('4', 2);
  expect(await findShownBroadcast(testTarget, 5)).toBe(3);
  // Moment 6 has no remembered broadcast, so it gets the one that is live now, while moment 5
  // keeps 3.
  expect(await findShownBroadcast(testTarget, 6)).toBe(4);
});

test('remembers the broadcast of the running recording when the upload of an earlier one ends', async () => {
  writeRecorder({ conferenceTarget: testTarget, phase: 'recording', activeMomentId: 8 });
  await service.script('POST *:attach-moment', { body: { startsAt: '2030-01-01T09:00:00Z' } }, 2);
  await showLive('3', 1);
  await attachConferenceMoment(8, testTarget);
  await showLive('4', 2);
  // Moment 7 isn't the running recording, so it is attached without a lookup. A lookup would find
  // broadcast 4.
  await attachConferenceMoment(7, testTarget);
  expect(knownBroadcast(8)).toBe(3);
});

test('does not add a recording to its session again after somebody has removed it', async () => {
  writeRecorder({ conferenceTarget: testTarget, phase: 'recording', activeMomentId: 8 });
  await showLive('3', 1);
  await service.script('POST *:attach-moment', { body: { startsAt: '2030-01-01T09:00:00Z' } });
  await attachConferenceMoment(8, testTarget);
  await service.script('POST *:attach-moment', { status: 404 });
  await attachConferenceMoment(8, testTarget);
  const attached = (await service.requests()).filter(({ path }) => path.endsWith(':attach-moment'));
  // The first request can't name a broadcast yet. The lookup after it finds 3, which the repeated
  // request then sends, so the service can refuse it.
  expect(attached.map(({ body }) => (body as { broadcastId?: string }).broadcastId)).toEqual([
    undefined,
    '3',
  ]);
  expect(useRecorderStore.getState().conferenceAttachStatus).toBe('failed');
});

test('shows that an attachment has failed only while its session is still the chosen one', async () => {
  const attached = () => useRecorderStore.getState().conferenceAttachStatus;
  writeRecorder({ conferenceTarget: target });
  await service.script('POST *:attach-moment', { status: 503 }, 2);
  await attachConferenceMoment(5, target);
  expect(attached()).toBe('failed');
  expect(useRecorderStore.getState().conferenceAttachError).not.toBe('');

  const attaching = attachConferenceMoment(5, target);
  // This status is set before the first `await`, so it can be checked without waiting.
  expect(attached()).toBe('attaching');
  // The copy has the same ids but is another object. Targets are compared by identity, so the late
  // failure belongs to a choice that no longer holds and is not shown.
  writeRecorder({ conferenceTarget: { ...target }, conferenceAttachStatus: 'idle' });
  await attaching;
  expect(attached()).toBe('idle');
});
