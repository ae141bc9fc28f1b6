/*
 * Runs the audience watch against scripted answers of the broadcast list, and checks which losses
 * reach the recorder's store and in which order. A test queues its answers before it calls
 * `record()`, because the watch starts there and reads the list at each check. The ten-second
 * waits are skipped, except where a lost connection has to cut one short. The store outlives a
 * single test, so `record()` clears the loss at its start and sets the phase back afterwards.
 */
import { service } from '#base/testing/service.ts';
import { skipWaits } from '#base/testing/skipWaits.ts';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { channel } from '#features/realtime/channel/channel.ts';
import { mediaLosses } from '#features/recorderState/conference/mediaLosses.ts';
import {
  readConferenceRecordingPointer,
  saveConferenceRecordingPointer,
} from '#features/recorderState/conference/recoveryPointer.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { testTarget } from '#models/conferences/testTarget.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { Take } from '../take/take.ts';
import { watchAudience } from './watchAudience.ts';

const broadcasts = 'GET *sessions/2/broadcasts';
const startedAt = '2026-03-05T09:00:00Z';
const open = { broadcastId: '3', sessionId: '2', sequence: 1, startedAt, live: true };
const ended = { ...open, live: false, endedAt: startedAt };
/**
 * Live and with a higher sequence than broadcast 3, so it counts as a takeover once broadcast 3 is
 * no longer followed.
 */
const next = { ...open, broadcastId: '4', sequence: 2 };

/** Sets the service's responses to the next checks of the broadcasts: an error status, or a list of broadcasts. */
async function answer(...looks: (number | object[])[]): Promise<void> {
  for (const look of looks)
    await service.script(
      broadcasts,
      typeof look === 'number' ? { status: look } : { body: { broadcasts: { broadcasts: look } } },
    );
}

/** Records a broadcast. Returns a list to which each change of `conferenceLoss` is added. */
function record() {
  // The broadcast id makes this the recording of a console, so a new loss also separates it from
  // its broadcast.
  const conferenceTarget = { ...testTarget, broadcast_id: 3 };
  const take = new Take({
    askedAt: Date.now(),
    source: 'microphone',
    mimeType: '',
    ownerId: 1,
    conferenceTarget,
  });
  // Without a moment id, the watch would not attach the recording again after a refusal.
  take.enter('recording', { conferenceLoss: undefined, activeMomentId: 7 });
  const told: unknown[] = [];
  const unfollow = useRecorderStore.subscribe(({ conferenceLoss }, before) => {
    if (conferenceLoss !== before.conferenceLoss) told.push(conferenceLoss);
  });
  // The watch has no normal end here: it rejects when the inputs are closed after the test.
  watchAudience(take).catch(() => {});
  onTestFinished(() => {
    unfollow();
    take.closeInputs();
    writeRecorder({ phase: 'idle' });
  });
  return told;
}

beforeEach(async () => {
  localStorage.clear();
  await service.reset();
  storeTokens(await service.signIn());
});

// In the first row, the second `ended` and the 500 change nothing, `next` is the takeover, and the
// last list turns `takenOver` into `offAir`. In the third row, `open` separates the first two
// empty lists, so neither counts. The 500 gives no reading and leaves `missing` as the last one,
// so the final empty list confirms the end.
test.each([
  [
    'notices that another device takes over later, and that its broadcast ends',
    [[ended], [ended], 500, [next], [ended]],
    ['ended', 'takenOver', 'offAir'],
  ],
  [
    'notices another device even if this broadcast was deleted',
    [[next], []],
    ['takenOver', 'offAir'],
  ],
  [
    'does not take a broadcast for ended if it is missing only once',
    [[], [open], [], 500, []],
    ['ended'],
  ],
  [
    'does not take the user for shut out after a single refusal',
    [404, [open], 403, 500, 404],
    ['shutOut'],
  ],
])('%s', async (_, looks, expected) => {
  await answer(...looks);
  skipWaits(10_000);
  const told = record();
  await expect.poll(() => told).toEqual(expected);
});

test('attaches the recording again after the user was shut out by mistake', async () => {
  await answer(404, [open], [ended]);
  await service.script('POST *:attach-moment', { body: {} });
  skipWaits(10_000);
  const told = record();
  await expect.poll(() => told).toEqual(['ended']);
  const calls = (await service.requests()).map(({ call }) => call);
  // Only a `followed` directly after a refusal attaches the recording, so later checks don't
  // repeat the request.
  expect(calls.filter((call) => call.endsWith(':attach-moment'))).toHaveLength(1);
});

test('checks the broadcast at once when the connection to the audience is lost', async () => {
  await answer([ended]);
  const told = record();
  // The wait is not skipped in this test, so only this call can bring the check forward.
  mediaLosses.tell();
  await expect.poll(() => told).toEqual(['ended']);
});

test('shows that the session was renamed, and later hidden from its audience', async () => {
  const page = 'GET /conferences/days/sessions/2';
  const session = { sessionId: '2', conferenceId: '1', title: 'Closing', startsAt: startedAt };
  const conference = { conferenceId: '1', slug: 'days', status: 'CONFERENCE_STATUS_PUBLISHED' };
  const shown = { conference, detail: { session: { ...session, published: true } } };
  await service.script(page, { body: shown });
  await service.script(page, { status: 503 });
  await service.script(page, { status: 404 }, 9);
  await answer([open], [open], [open], [ended]);
  skipWaits(10_000);
  const pages: unknown[] = [];
  onTestFinished(
    useRecorderStore.subscribe(({ sessionPage }, before) => {
      if (sessionPage && sessionPage !== before.sessionPage) pages.push(sessionPage);
    }),
  );
  const told = record();
  await expect.poll(() => told).toEqual(['ended']);
  // The 503 yields no page and leaves the shown one alone. The 404 brings no title, so the title
  // comes from the page in the store.
  expect(pages).toEqual([
    { title: 'Closing', isPublic: true },
    { title: 'Closing', isPublic: false },
  ]);
});

test('a user who was shut out does not broadcast again from the next page or connection', async () => {
  const target = { ...testTarget, broadcast_id: 3 };
  saveConferenceRecordingPointer(1, target);
  channel.session.conference = { ownerId: 1, target };
  // One refusal would leave both entries in place. The second confirms it.
  await answer(404, 404);
  skipWaits(10_000);
  const told = record();
  await expect.poll(() => told).toEqual(['shutOut']);
  expect(readConferenceRecordingPointer()).toBeUndefined();
  expect(channel.session.conference).toBeUndefined();
});
