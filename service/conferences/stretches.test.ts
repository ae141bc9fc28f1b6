/*
 * Drives a running service as organizers, recording devices and guests would, to check which parts
 * of a recording the audience gets, live and in the replay. A typical test opens its own session,
 * prepares a broadcast, attaches devices to it and then reads what a guest sees. Sound is written
 * as text in which a character lasts 200 ms, “x” is speech and “.” is silence, so “..xxxxx.....”
 * is 2400 ms long with a line at 400. The tests share one client, its access token and the clock,
 * so whoever changes these has to put them back.
 */
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { type RunEvent, RunEventSchema } from '#schema/agent/summary/v1/run_events_pb.ts';
import { StreamConferenceSessionEventsRequestSchema } from '#schema/vorlane/conference/v1/session_event_pb.ts';
import { TestRecorder } from '../realtime/testRecorder.ts';
import { sampleRate } from '../realtime/testSound.ts';
import { TestClient } from '../testClient.ts';
import { wavHeaderBytes } from '#base/wavHeader.ts';
import { letHelp } from './testOrganizers.ts';
import { turnOf } from './stretches.ts';

const client = new TestClient();

beforeAll(() => client.start());
afterAll(() => client.stop());

async function ask<Body>(call: string, body?: object) {
  // The call is also the message of the assertion, so a failure in a long test names the request
  // that was refused.
  const answer = await client.ask(call, body);
  expect(answer, call).toMatchObject({ status: 200 });
  return answer.body as Body;
}

/** A session that everybody can open: as its organizer and as its audience ask for it. */
async function openSession(title: string, startsAt = '2026-01-01T09:00:00Z') {
  type Conference = { conferenceId: string; slug: string };
  const { conferences } = await ask<{ conferences: Conference[] }>('GET /organizer/conferences');
  // The conference has to be there already, since it is looked up and not created. Organizers
  // address it by id, guests by slug.
  const { conferenceId } = conferences.find(({ slug }) => slug === 'harbour-day')!;
  const sessions = `/organizer/conferences/${conferenceId}/sessions`;
  const session = { title, startsAt };
  const made = await ask<{ sessionId: string; etag: string }>(`POST ${sessions}`, { session });
  const own = `${sessions}/${made.sessionId}`;
  // The etag comes from the creation, so nothing may change the session between these two
  // requests.
  await ask(`POST ${own}:publish`, { expectedEtag: made.etag, published: true });
  return { own, shown: `/conferences/harbour-day/sessions/${made.sessionId}` };
}

const prepare = async (own: string, about = {}) =>
  (await ask<{ broadcastId: string }>(`POST ${own}/broadcasts:prepare`, about)).broadcastId;

/** A device that records. */
async function startDevice() {
  const recorder = new TestRecorder(client);
  await recorder.connect();
  const { momentId } = await recorder.read();
  const heard = async (sound: string) => {
    recorder.record(sound);
    // Counts all that this device has recorded so far, not just the new sound. The wait therefore
    // also covers sound that was held back earlier and has been sent since.
    const sequence = String(recorder.sound.length);
    await expect
      .poll(async () => (await recorder.read()).snapshot.watermarks.durableAudio.sequence)
      .toBe(sequence);
  };
  /** Its last sound may come at any time after that. */
  const stop = async (beforeItsEnd = () => {}) => {
    await recorder.control('STOP');
    // Runs after the device has said that it stops but before its recording is sealed, the last
    // point at which held-back sound can still be sent.
    beforeItsEnd();
    await recorder.seal('STOP');
    // Transcript, length and summary are compared after this, so the moment has to be done first.
    await expect
      .poll(
        async () =>
          (await ask<{ detail: { moment: object } }>(`GET /moments/${momentId}`)).detail.moment,
      )
      .toMatchObject({ status: 'MOMENT_STATUS_DONE' });
  };
  // Without a broadcast id the field is missing from the JSON, and the recording is added to the
  // session without naming a broadcast.
  const recordFor = (own: string, broadcastId?: string) =>
    ask(`POST ${own}:attach-moment`, { momentId, broadcastId });
  return { momentId, recorder, heard, stop, recordFor };
}

async function sendFrom(own: string, broadcastId?: string) {
  const device = await startDevice();
  await device.recordFor(own, broadcastId);
  return device;
}

/**
 * Fields are optional where the JSON may leave them out, and times in milliseconds arrive as
 * strings because they are 64-bit integers.
 */
interface Detail {
  session: { live?: boolean };
  broadcast: { broadcastId: string; live?: boolean; hasMinutes?: boolean };
  transcript?: { segments: { startMs?: string }[] };
  document?: { templates: object[] };
}

/** Rewords a point in the first section of a summary. */
async function correctSummary(momentId: string, from: string, to: string) {
  type Written = { documentId: string; revision: string; templates: [{ templateId: string }] };
  const path = `GET /moments/${momentId}?includes=MOMENT_INCLUDE_DOCUMENT`;
  const { documentId, revision, templates } = (await ask<{ document: Written }>(path)).document;
  const [section] = templates;
  // Replaces the first match only, and changes nothing if the text is not found. A test has to
  // look for the new words afterwards to know that the correction took place.
  const template = JSON.stringify(section).replace(`"text":"${from}"`, `"text":"${to}"`);
  await ask(`PUT /summary/documents/${documentId}/templates/${section.templateId}`, {
    expected_document_revision: revision,
    template: JSON.parse(template),
  });
}

const see = async (shown: string, query = '') =>
  (await ask<{ detail: Detail }>(`GET ${shown}${query}`)).detail;

async function listen(shown: string, afterSequence = 0n) {
  const listener = await client.connect(
    `/ws${shown}/events`,
    'vorlane.v1.conference-session-events',
    StreamConferenceSessionEventsRequestSchema,
    RunEventSchema,
    '',
  );
  listener.send({ afterSequence });
  // Worked out anew from the messages at each call, so it can be polled. The run id tells the
  // devices apart, and the time is counted from the beginning of that device's own recording.
  const lines = () =>
    listener.messages.flatMap(({ event, runId }) =>
      event.case === 'asrFinal' ? [`${runId} ${event.value.startMs}`] : [],
    );
  return { ...listener, lines };
}

/**
 * TypeScript infers a type predicate from this comparison, which is why `find(isSummary)` gives
 * access to `value.change`.
 */
const isSummary = (event: RunEvent['event']) => event.case === 'liveSummary';

/** Sends in place of another device, so long after the last sound of that one has arrived. */
async function takeOver(
  from: Awaited<ReturnType<typeof startDevice>>,
  own: string,
  about: { broadcastId: string; afterMs: number },
) {
  const device = await startDevice();
  const { snapshot } = await from.recorder.read();
  // Leaving the air counts the time since this update as sound still to come. With 2000 ms arrived
  // and `afterMs` 1400, the first device's part may reach up to 3400 ms.
  const now = Date.parse(snapshot.updatedAt) + about.afterMs;
  // The clock stands still from here on, so the time the requests take does not add to that
  // length. Timers stay real, so polling goes on.
  vi.useFakeTimers({ toFake: ['Date'], now });
  onTestFinished(() => void vi.useRealTimers());
  await device.recordFor(own, about.broadcastId);
  return device;
}

test('guests get what was on the air, from one device after the other, and nothing that came after it', async () => {
  const { own, shown } = await openSession('Tides');
  const broadcastId = await prepare(own);
  const guest = await listen(shown);
  const first = await sendFrom(own, broadcastId);
  await first.heard('..xxxxx.....');
  // The line has to reach the guest before the other device takes over, or it might count as told
  // too late.
  await expect.poll(guest.lines).toHaveLength(1);
  const { runId } = await first.recorder.read();
  const speakers = [{ speaker_id: 'speaker-1', display_name: 'Agnes' }];
  await ask(`PATCH /summary/runs/${runId}/speaker-map`, { speakers });

  // Resuming keeps the broadcast id, so both recordings become parts of one replay.
  await prepare(own, { resumeBroadcastId: broadcastId });
  const second = await takeOver(first, own, { broadcastId, afterMs: 0 });
  // The first device goes on after it was replaced. This line must reach neither the guest nor the
  // replay.
  await first.heard('xxxxx.....');
  await second.heard('.xxxx.....');
  await expect.poll(guest.lines).toHaveLength(2);
  const [line, later] = guest.lines();
  // Live lines keep the time of their own recording, so the second starts at 200 here and not at
  // 2600 as in the replay.
  expect([line!.split(' ')[1], later!.split(' ')[1]]).toEqual(['400', '200']);
  // Comes back as a guest who already knows event 1, and still has to get both lines and the same
  // summary.
  const returned = await listen(shown, 1n);
  await expect.poll(returned.lines).toEqual(guest.lines());
  const [summary, summaryAgain] = [guest, returned].map(
    ({ messages }) => messages.map(({ event }) => event).find(isSummary)!.value.change,
  );
  expect(summaryAgain).toEqual(summary);
  // Whoever listens takes what comes with an earlier number for something they know.
  const numbers = returned.messages.map(({ sequence }) => Number(sequence));
  expect(numbers).toEqual(numbers.toSorted((one, other) => one - other));

  await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  expect(await guest.closed).toBe(1000);
  expect(guest.messages.at(-1)!.event.case).toBe('sessionCompleted');
  await second.stop();
  await first.stop();
  // Name and summary are changed after the end, to show that guests read the present state and not
  // a copy from the time of the broadcast.
  speakers[0]!.display_name = 'Berta';
  await ask(`PATCH /summary/runs/${runId}/speaker-map`, { speakers });
  await correctSummary(first.momentId, 'This is a sample conversation.', 'Welcome to the tides.');
  const { broadcast, transcript, document } = await see(shown);
  const told = JSON.stringify(document);
  expect(told).toContain('"text":"Welcome to the tides."');
  expect(told).toContain('Berta');
  expect(told).not.toContain('Agnes');
  expect(broadcast).toMatchObject({ hasMinutes: true });
  // The first part is cut at 2400 ms, where its device was replaced, so the second part's line at
  // 200 moves to 2600.
  expect(transcript!.segments.map(({ startMs }) => startMs)).toEqual(['400', '2600']);
  expect(told).toContain('2600');
  const { access } = await ask<{
    access: { parts: { durationMs: string; playbackUrl: string }[] };
  }>(`GET ${shown}/broadcasts/${broadcastId}/replay-access`);
  expect(access.parts.map(({ durationMs }) => durationMs)).toEqual(['2400', '2000']);
  const sound = await (await fetch(access.parts[0]!.playbackUrl)).arrayBuffer();
  // A sample takes two bytes. The sound file itself has to end at the cut, too, not just the
  // length given for it.
  const seconds = (sound.byteLength - wavHeaderBytes) / 2 / sampleRate;
  expect(seconds).toBeGreaterThan(2.2);
  expect(seconds).toBeLessThanOrEqual(2.4);

  // Without the first recording nothing comes before the second one, so its line falls back from
  // 2600 to 200.
  await ask(`DELETE /moments/${first.momentId}`);
  expect((await see(shown)).transcript!.segments.map(({ startMs }) => startMs)).toEqual(['200']);
});

// The last number is where the first device's part ends: at 2000 + 1400 = 3400 ms if it goes on,
// or at its pause after 2000 + 1000 = 3000 ms.
test.each([
  ['goes on by themselves', 'xxxx.....', 3400],
  ['had paused before', 'xxxx.', 3000],
])(
  'what was said without a network before a colleague took over is not lost when its speaker %s',
  async (_, late, endMs) => {
    const { own, shown } = await openSession('Locks');
    const broadcastId = await prepare(own);
    const first = await sendFrom(own, broadcastId);
    await first.heard('.xxxx.....');
    // Recorded but held back until `sendLate`, as if the network were gone.
    first.recorder.record(late, true);
    const second = await takeOver(first, own, { broadcastId, afterMs: 1400 });
    await second.heard('.xxxx.....');
    await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
    await second.stop();
    const begins = async () =>
      (await see(shown)).transcript!.segments.map(({ startMs }) => Number(startMs));
    // Just 2000 ms of the first device have arrived, so for now the second part begins there and
    // its line is at 2200.
    expect(await begins()).toEqual([200, 2200]);

    first.recorder.sendLate();
    // Adds no sound and just waits until what was held back has arrived.
    await first.heard('');
    // Tells the two cases apart by length: five characters for the one that pauses, nine for the
    // other.
    if (late.length < 7) {
      await first.recorder.control('PAUSE');
      await first.recorder.seal('PAUSE');
      await first.recorder.goOn('RESUME');
    }
    // Private words. After the pause they begin at 3200, which is before 3400, so only the cut at
    // the pause keeps them from the audience.
    first.recorder.record('.xxxx.....');
    await first.stop();
    expect(await begins()).toEqual([200, 2000, endMs + 200]);
  },
);

test('guests hear a broadcast whole, though the device that began it is lost for good', async () => {
  const { own, shown } = await openSession('Wrecks');
  const broadcastId = await prepare(own);
  const lost = await sendFrom(own, broadcastId);
  await lost.heard('.xxxx.....');
  const { recording, captureToken, generation } = lost.recorder;
  const presence = { recording, generation, captureToken, sequence: 1 };
  await ask('POST /realtime/recordings:heartbeat', presence);
  // Far more time passes than was recorded. The part must still last the 2000 ms that arrived, not
  // 72000.
  const second = await takeOver(lost, own, { broadcastId, afterMs: 70_000 });
  await second.heard('.xxxx.....');
  await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  await second.stop();
  const status = 'CONFERENCE_REPLAY_MEDIA_STATUS_READY';
  // The first device never stops, so the replay has to become ready without its end.
  expect((await see(shown)).broadcast).toMatchObject({ replay: { audio: { status } } });
  const { access } = await ask<{ access: { parts: { durationMs: string }[] } }>(
    `GET ${shown}/broadcasts/${broadcastId}/replay-access`,
  );
  expect(access.parts.map(({ durationMs }) => durationMs)).toEqual(['2000', '2000']);
});

test('a second recording takes nobody away from what is live', async () => {
  const { own, shown } = await openSession('Ebbs');
  const broadcastId = await prepare(own);
  const live = await sendFrom(own, broadcastId);
  await live.heard('.xxxx.....');
  // Names no broadcast, so it gets one of its own beside the live one, as the list below shows.
  const colleague = await sendFrom(own);
  await colleague.heard('.xxxx.....');
  expect(await see(shown)).toMatchObject({ broadcast: { broadcastId, live: true, current: true } });
  const { broadcasts } = await ask<{ broadcasts: { broadcasts: { resumable?: boolean }[] } }>(
    `GET ${own}/broadcasts`,
  );
  expect(broadcasts.broadcasts.map(({ resumable }) => resumable)).toEqual([undefined, true]);
  await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  // Now that the first broadcast is over, guests are shown the colleague's, which is still being
  // recorded.
  expect(await see(shown)).toMatchObject({ broadcast: { live: true, resumable: true } });
  await Promise.all([live.stop(), colleague.stop()]);
  expect(await see(shown)).toMatchObject({ broadcast: { sequence: 2, resumable: false } });
});

test.each([
  ['sends the picture again', ':join-media'],
  ['says again what they record', ':attach-moment'],
])('only who is shut out for no more than a moment and %s is heard as before', async (_, call) => {
  const { own, shown } = await openSession('Sluices');
  // The path starts with a slash, so the parts are an empty string, “organizer”, “conferences” and
  // then the id.
  const conferenceId = own.split('/')[3]!;
  const organizer = client.accessToken;
  const { accessToken: helper } = await client.signIn('new@example.com');
  const { id } = (await client.ask('GET /users/me', undefined, helper)).body as { id: string };
  await letHelp(client, conferenceId, id);
  client.accessToken = helper;
  const broadcastId = await prepare(own);
  const device = await sendFrom(own, broadcastId);
  const guest = await listen(shown);
  // Without a user id this takes the helper's access away again.
  await letHelp(client, conferenceId);
  await device.heard('.xxxx.....');
  await letHelp(client, conferenceId, id);
  // Having access again is not enough. The device has to make one of the two calls before anything
  // is passed on.
  expect(guest.lines()).toEqual([]);
  await ask(`POST ${own}${call}`, { broadcastId, momentId: device.momentId });
  await device.heard('.xxxx.....');
  // Both lines arrive, so what was said while the helper was shut out is made up for.
  await expect.poll(guest.lines).toHaveLength(2);

  await letHelp(client, conferenceId);
  await letHelp(client, conferenceId, id);
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 61_000 });
  onTestFinished(() => void vi.useRealTimers());
  // Asks the client directly because `ask` would fail on any status but 200. After 61 seconds the
  // same call comes too late.
  const late = await client.ask(`POST ${own}${call}`, { broadcastId, momentId: device.momentId });
  expect(late.status).toBe(409);
  client.accessToken = organizer;
});

test('nobody waits for more of a broadcast whose sender has deleted their account', async () => {
  const { own, shown } = await openSession('Moorings');
  const organizer = client.accessToken;
  const { accessToken: helper } = await client.signIn('new@example.com');
  const { id } = (await client.ask('GET /users/me', undefined, helper)).body as { id: string };
  await letHelp(client, own.split('/')[3]!, id);
  client.accessToken = helper;
  const device = await sendFrom(own, await prepare(own));
  await device.heard('.xxxx.....');
  expect((await see(shown)).session).toMatchObject({ live: true });
  // Still signed in as the helper, so it is the sender's account that goes and not the
  // organizer's.
  await ask('DELETE /users/me');
  client.accessToken = organizer;
  // A false value may be left out of the JSON, so a missing one counts as not live.
  await expect.poll(async () => (await see(shown)).session.live ?? false).toBe(false);
});

test('last words are for the audience however late they come', async () => {
  const { own, shown } = await openSession('Buoys');
  const broadcastId = await prepare(own);
  const { recorder, heard, stop } = await sendFrom(own, broadcastId);
  await heard('.xxxx.....');
  recorder.record('.xxxx.....', true);
  await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  await stop(() => {
    // The device has said that it stops before the clock jumps by a minute, so it still ends with
    // its broadcast, and its late words at 2000 + 200 belong to the audience.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000, shouldAdvanceTime: true });
    recorder.sendLate();
  });
  vi.useRealTimers();
  expect((await see(shown)).transcript!.segments.map(({ startMs }) => startMs)).toEqual([
    '200',
    '2200',
  ]);
});

test.each([
  ['a rehearsal if only a line from the evening is finished then', '.....', false],
  ['the talk if somebody speaks then', '.xxxx.....', true],
])(
  'a broadcast that stays open from the evening until after the planned start is %s',
  async (_, sound, isTalk) => {
    const morning = Date.now() + 14 * 60 * 60_000;
    const { own, shown } = await openSession('Fenders', new Date(morning - 60_000).toISOString());
    const broadcastId = await prepare(own);
    const device = await sendFrom(own, broadcastId);
    // No silence follows, so the line is still open when the clock jumps to the morning. The time
    // it was spoken has to count, not the time it is finished.
    await device.heard('.xxxx');
    vi.useFakeTimers({ toFake: ['Date'], now: morning });
    onTestFinished(() => void vi.useRealTimers());
    ({ accessToken: client.accessToken } = await client.signIn('sam@example.com'));
    await device.heard(sound);
    await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
    await device.stop();
    // Guests are shown no broadcast at all if it was only a rehearsal.
    expect((await see(shown)).broadcast !== undefined).toBe(isTalk);
  },
);

test('guests get a talk that began early, though the network was lost from before the planned start until after the end', async () => {
  const startsAt = new Date(Date.now() + 10_000).toISOString();
  const { own, shown } = await openSession('Wharves', startsAt);
  const broadcastId = await prepare(own);
  const device = await sendFrom(own, broadcastId);
  await device.heard('.xxxx.....');
  // Sixty dots are 12 seconds of silence, so this line begins 2000 + 12000 + 200 = 14200 ms into
  // the recording, after the planned start, which was 10 seconds away.
  device.recorder.record(`${'.'.repeat(60)}.xxxx.....`, true);
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 20_000 });
  onTestFinished(() => void vi.useRealTimers());
  await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  await device.stop(() => device.recorder.sendLate());
  expect((await see(shown)).broadcast).toMatchObject({ broadcastId });
});

test('a device that says too late what it records tells the audience nothing that came after the end', async () => {
  const { own, shown } = await openSession('Gulls');
  const broadcastId = await prepare(own);
  const device = await startDevice();
  await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  await device.heard('.xxxx.....');
  // The recording began before the end of the broadcast, but its words came after it. None of its
  // events had been told by then, so guests get none.
  await device.recordFor(own, broadcastId);
  const guest = await listen(shown);
  expect(await guest.closed).toBe(1000);
  expect(guest.lines()).toEqual([]);
  await device.stop();
});

test('who adds an earlier recording to a live session takes its audience away neither then nor at its end', async () => {
  const { own, shown } = await openSession('Piers');
  const earlier = await startDevice();
  await earlier.heard('.xxxx.....');
  await earlier.stop();
  const broadcastId = await prepare(own);
  const live = await sendFrom(own, broadcastId);
  await live.heard('.xxxx.....');
  // This recording was over before the broadcast began. Adding it must not make it the one that
  // guests are shown.
  await earlier.recordFor(own);
  expect(await see(shown)).toMatchObject({ broadcast: { broadcastId } });
  await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  await live.stop();
  expect(await see(shown)).toMatchObject({ broadcast: { broadcastId } });
});

test('a video belongs to who filmed it, though their clock was set back since they began to record', () => {
  const stretches = [1, 2, 2].map((uid, place) => ({ uid, startedAtMs: place * 1000 }));
  // At 900 no stretch of user 2 has begun, so their first one, at place 1, is taken. At 1500 that
  // is also the latest begun, and at 2500 it is place 2.
  const turns = [900, 1500, 2500].map((startedAtMs) => turnOf(stretches, { uid: 2, startedAtMs }));
  expect(turns).toEqual([1, 1, 2]);
});
