/*
 * Tests through the service's own calls what an audience gets to see, hear and read of a
 * conference session. Helpers create published sessions, run recording devices, attach their
 * recordings to broadcasts and listen to the event stream; the tests then compare transcripts,
 * replays and live states. Sound is written as text and the clock is often faked, so expected
 * times can be worked out from the length of the text. All tests share one client and one
 * conference, and each of those that need the service opens a session of its own.
 */
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { type RunEvent, RunEventSchema } from '#schema/agent/summary/v1/run_events_pb.ts';
import { StreamConferenceSessionEventsRequestSchema } from '#schema/vorlane/conference/v1/session_event_pb.ts';
import { TestRecorder } from '../realtime/testRecorder.ts';
import { frameMs, sampleRate } from '../realtime/testSound.ts';
import { Items } from '../core/items.ts';
import { State } from '../core/state.ts';
import { TestClient } from '../testClient.ts';
import { wavHeaderBytes } from '#base/wavHeader.ts';
import { indexOfFilmedPart } from './sentVideos.ts';

const minuteMs = 60_000;
const client = new TestClient();

beforeAll(() => client.start());
afterAll(() => client.stop());

/**
 * Sends a call such as 'GET /moments/1' and fails the test unless the status is 200, with the call
 * as the message. The type of the body is taken on trust from the caller and not checked.
 */
async function ask<Body>(call: string, body?: object) {
  const answer = await client.ask(call, body);
  expect(answer, call).toMatchObject({ status: 200 });
  return answer.body as Body;
}

/** Creates a published session. Returns its paths for the organizer (`own`) and for the audience (`shown`). */
async function openSession(title: string, startsAt = '2026-01-01T09:00:00Z') {
  type Conference = { conferenceId: string; slug: string };
  // Relies on the service starting with a conference whose slug is 'harbour-day', which the
  // audience's paths name directly.
  const { conferences } = await ask<{ conferences: Conference[] }>('GET /organizer/conferences');
  const { conferenceId } = conferences.find(({ slug }) => slug === 'harbour-day')!;
  const sessions = `/organizer/conferences/${conferenceId}/sessions`;
  const session = { title, startsAt };
  const made = await ask<{ sessionId: string; etag: string }>(`POST ${sessions}`, { session });
  const own = `${sessions}/${made.sessionId}`;
  // Publishing needs the etag that creating the session returned. A change in between would make
  // this call fail.
  await ask(`POST ${own}:publish`, { expectedEtag: made.etag, published: true });
  return { own, shown: `/conferences/harbour-day/sessions/${made.sessionId}` };
}

/**
 * Without `about` this begins a new broadcast; with a resumeBroadcastId it returns the id of the
 * one that goes on.
 */
const prepare = async (own: string, about = {}) =>
  (await ask<{ broadcastId: string }>(`POST ${own}/broadcasts:prepare`, about)).broadcastId;

/**
 * Starts a device that records. `heard` sends sound and waits until it has arrived, and `recordFor` adds the recording
 * to a session.
 */
async function startDevice() {
  const recorder = new TestRecorder(client);
  await recorder.connect();
  const { momentId } = await recorder.read();
  // Each character of the text is one frame of 200 ms; x is speech and a dot is silence.
  // '.xxxx.....' is thus two seconds long with a line that begins at 200 ms. The wait covers
  // everything recorded so far, so an empty text waits for sound that was sent in another way.
  const heard = async (sound: string) => {
    recorder.record(sound);
    const endMs = String(recorder.sound.length * frameMs);
    await expect
      .poll(async () => (await recorder.read()).snapshot.watermarks.durableAudio.mediaEndMs)
      .toBe(endMs);
  };
  /** Stops the recording. `beforeItsEnd` can send sound that arrives late. */
  const stop = async (beforeItsEnd = () => {}) => {
    await recorder.control('STOP');
    beforeItsEnd();
    await recorder.seal('STOP');
    await expect
      .poll(
        async () =>
          (await ask<{ detail: { moment: object } }>(`GET /moments/${momentId}`)).detail.moment,
      )
      .toMatchObject({ status: 'MOMENT_STATUS_DONE' });
  };
  // An undefined broadcastId disappears from the JSON body, and the service then finds or opens a
  // broadcast for the moment itself.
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
 * Names just the fields that the tests read. Those that are false or empty can be missing from the
 * JSON, hence the optional ones.
 */
interface Detail {
  session: { live?: boolean };
  broadcast: { broadcastId: string; live?: boolean; hasMinutes?: boolean };
  transcript?: { segments: { startMs?: string }[] };
  document?: { templates: object[] };
}

/** Replaces the text of a point in the first section of a summary. */
async function correctSummary(momentId: string, from: string, to: string) {
  type Written = { documentId: string; revision: string; templates: [{ templateId: string }] };
  const path = `GET /moments/${momentId}?includes=MOMENT_INCLUDE_DOCUMENT`;
  const { documentId, revision, templates } = (await ask<{ document: Written }>(path)).document;
  const [section] = templates;
  // Works on the JSON text and replaces the first match. Both texts must be free of characters
  // that JSON escapes, and if `from` does not occur, the section is sent back unchanged.
  const template = JSON.stringify(section).replace(`"text":"${from}"`, `"text":"${to}"`);
  await ask(`PUT /summary/documents/${documentId}/templates/${section.templateId}`, {
    expected_document_revision: revision,
    template: JSON.parse(template),
  });
}

const see = async (shown: string, query = '') =>
  (await ask<{ detail: Detail }>(`GET ${shown}${query}`)).detail;

/**
 * Opens the event stream of a session as a guest. Zero asks for events from the beginning, a
 * higher number for those after it.
 */
async function listen(shown: string, afterSequence = 0n) {
  const listener = await client.connect(
    `/ws${shown}/events`,
    'vorlane.v1.conference-session-events',
    StreamConferenceSessionEventsRequestSchema,
    RunEventSchema,
    '',
  );
  listener.send({ afterSequence });
  // A function and not a list, so that polling it sees messages that have arrived since. Each
  // finished line is told as its run and its start, which keeps the recordings of two devices
  // apart.
  const lines = () =>
    listener.messages.flatMap(({ event, runId }) =>
      event.case === 'asrFinal' ? [`${runId} ${event.value.startMs}`] : [],
    );
  return { ...listener, lines };
}

const isSummary = (event: RunEvent['event']) => event.case === 'liveSummary';

/**
 * Continues a broadcast on another device. Sets the clock to `afterMs` after the last sound of the previous device
 * arrived.
 */
async function takeOver(
  from: Awaited<ReturnType<typeof startDevice>>,
  own: string,
  about: { broadcastId: string; afterMs: number },
) {
  const device = await startDevice();
  const { snapshot } = await from.recorder.read();
  // The clock is derived from the moment at which the service last updated the first recording,
  // not from the time of the test machine. This makes the length of the first part exact, whatever
  // the calls before took.
  const now = Date.parse(snapshot.updatedAt) + about.afterMs;
  // Fakes only Date. Timers stay real, as polling and the connections need them.
  vi.useFakeTimers({ toFake: ['Date'], now });
  onTestFinished(() => void vi.useRealTimers());
  await device.recordFor(own, about.broadcastId);
  return device;
}

test('shows guests the recordings of two devices in a row, without what was recorded after a device had left the air', async () => {
  const { own, shown } = await openSession('Tides');
  const broadcastId = await prepare(own);
  const guest = await listen(shown);
  const first = await sendFrom(own, broadcastId);
  // Twelve frames make 2400 ms, with speech from 400 ms on.
  await first.heard('..xxxxx.....');
  await expect.poll(guest.lines).toHaveLength(1);
  const { runId } = await first.recorder.read();
  const speakers = [{ speaker_id: 'speaker-1', display_name: 'Agnes' }];
  await ask(`PATCH /summary/runs/${runId}/speaker-map`, { speakers });

  // The broadcast is resumed before the second device is attached, the order in which a real
  // device takes over.
  await prepare(own, { resumeBroadcastId: broadcastId });
  const second = await takeOver(first, own, { broadcastId, afterMs: 0 });
  const takenOverAtMs = Date.now();
  // The first device keeps recording for two more seconds after the handover. None of this may
  // reach the guests.
  await first.heard('xxxxx.....');
  await second.heard('.xxxx.....');
  await expect.poll(guest.lines).toHaveLength(2);
  const [line, later] = guest.lines();
  // Live lines count from the start of their own recording, so the second device's line is at 200
  // although it was spoken later.
  expect([line!.split(' ')[1], later!.split(' ')[1]]).toEqual(['400', '200']);
  // A guest who comes back after the first event must get the same lines and the same summary as
  // one who stayed.
  const returned = await listen(shown, 1n);
  await expect.poll(returned.lines).toEqual(guest.lines());
  const [summary, summaryAgain] = [guest, returned].map(
    ({ messages }) => messages.map(({ event }) => event).find(isSummary)!.value.change,
  );
  expect(summaryAgain).toEqual(summary);
  // Clients ignore events whose numbers are not higher than the last one.
  const numbers = returned.messages.map(({ sequence }) => Number(sequence));
  expect(numbers).toEqual(numbers.toSorted((one, other) => one - other));

  await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  expect(await guest.closed).toBe(1000);
  expect(guest.messages.at(-1)!.event.case).toBe('sessionCompleted');
  await second.stop();
  // The first device has recorded for two seconds after it had left the air.
  vi.setSystemTime(takenOverAtMs + 2000);
  await first.stop();
  // Corrections made after the end, to a name and to the summary, must show up in what the
  // audience reads.
  speakers[0]!.display_name = 'Berta';
  await ask(`PATCH /summary/runs/${runId}/speaker-map`, { speakers });
  await correctSummary(first.momentId, 'This is a sample conversation.', 'Welcome to the tides.');
  const { broadcast, transcript, document } = await see(shown);
  const told = JSON.stringify(document);
  expect(told).toContain('"text":"Welcome to the tides."');
  expect(told).toContain('Berta');
  expect(told).not.toContain('Agnes');
  expect(broadcast).toMatchObject({ hasMinutes: true });
  // In the finished transcript the parts follow each other. The first lasts 2400 ms, so the second
  // device's line at 200 moves to 2600.
  expect(transcript!.segments.map(({ startMs }) => startMs)).toEqual(['400', '2600']);
  expect(told).toContain('2600');
  const { access } = await ask<{
    access: { parts: { durationMs: string; playbackUrl: string }[] };
  }>(`GET ${shown}/broadcasts/${broadcastId}/replay-access`);
  expect(access.parts.map(({ durationMs }) => durationMs)).toEqual(['2400', '2000']);
  const sound = await (await fetch(access.parts[0]!.playbackUrl)).arrayBuffer();
  // Leaves out the header and counts two bytes per sample. The sound may be a little shorter than
  // the 2400 ms of its part, but not longer, or it would contain words from after the handover.
  const seconds = (sound.byteLength - wavHeaderBytes) / 2 / sampleRate;
  expect(seconds).toBeGreaterThan(2.2);
  expect(seconds).toBeLessThanOrEqual(2.4);

  // Once the first recording is deleted, the second one stands alone and its line is back at 200.
  await ask(`DELETE /moments/${first.momentId}`);
  expect((await see(shown)).transcript!.segments.map(({ startMs }) => startMs)).toEqual(['200']);
});

test('keeps words that were recorded without a network before a colleague took over', async () => {
  const { own, shown } = await openSession('Locks');
  const broadcastId = await prepare(own);
  const first = await sendFrom(own, broadcastId);
  await first.heard('.xxxx.....');
  // These 1800 ms stay on the device for now. The colleague takes over 1400 ms after the last
  // sound that arrived, while this line is still being recorded.
  first.recorder.record('xxxx.....', true);
  const second = await takeOver(first, own, { broadcastId, afterMs: 1400 });
  const takenOverAtMs = Date.now();
  await second.heard('.xxxx.....');
  await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  await second.stop();
  const begins = async () =>
    (await see(shown)).transcript!.segments.map(({ startMs }) => Number(startMs));
  // As long as the late sound is missing, the first part is 2000 ms long, and the second device's
  // line at 200 appears at 2200.
  expect(await begins()).toEqual([200, 2200]);

  // With the late sound the first part reaches up to the handover, 2000 + 1400 = 3400 ms. Its
  // second line begins at 2000, and the colleague's line moves to 3400 + 200 = 3600.
  first.recorder.sendLate();
  await first.heard('');
  first.recorder.record('.xxxx.....');
  // The first device had recorded for 1.4 of its 3.8 seconds before the colleague took over.
  vi.setSystemTime(takenOverAtMs + 2400);
  await first.stop();
  expect(await begins()).toEqual([200, 2000, 3600]);
});

test('plays a broadcast completely, even if the device that began it is lost for good', async () => {
  const { own, shown } = await openSession('Wrecks');
  const broadcastId = await prepare(own);
  const lost = await sendFrom(own, broadcastId);
  await lost.heard('.xxxx.....');
  const { recording, captureToken, generation } = lost.recorder;
  const presence = { recording, generation, captureToken, sequence: 1 };
  // The device reports once that it is there and then falls silent for good. It is neither stopped
  // nor sealed in this test.
  await ask('POST /realtime/recordings:heartbeat', presence);
  // The handover comes 70 seconds after the last sound, yet the first part must be as long as its
  // sound, 2000 ms, and must not include the gap.
  const second = await takeOver(lost, own, { broadcastId, afterMs: 70_000 });
  await second.heard('.xxxx.....');
  await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  await second.stop();
  const status = 'CONFERENCE_REPLAY_MEDIA_STATUS_READY';
  expect((await see(shown)).broadcast).toMatchObject({ replay: { audio: { status } } });
  const { access } = await ask<{ access: { parts: { durationMs: string }[] } }>(
    `GET ${shown}/broadcasts/${broadcastId}/replay-access`,
  );
  expect(access.parts.map(({ durationMs }) => durationMs)).toEqual(['2000', '2000']);
});

test('keeps the audience in the live broadcast when a second recording begins', async () => {
  const { own, shown } = await openSession('Ebbs');
  const broadcastId = await prepare(own);
  const live = await sendFrom(own, broadcastId);
  await live.heard('.xxxx.....');
  // Attached without a broadcast id, the colleague's recording opens a second broadcast next to
  // the live one.
  const colleague = await sendFrom(own);
  await colleague.heard('.xxxx.....');
  expect(await see(shown)).toMatchObject({ broadcast: { broadcastId, live: true, current: true } });
  const { broadcasts } = await ask<{ broadcasts: { broadcasts: { resumable?: boolean }[] } }>(
    `GET ${own}/broadcasts`,
  );
  // The newest broadcast comes first. The colleague's is not offered for resuming while the other
  // one is live; after that one has ended, the audience moves over to it and it can be resumed.
  expect(broadcasts.broadcasts.map(({ resumable }) => resumable)).toEqual([undefined, true]);
  await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  expect(await see(shown)).toMatchObject({ broadcast: { live: true, resumable: true } });
  await Promise.all([live.stop(), colleague.stop()]);
  expect(await see(shown)).toMatchObject({ broadcast: { sequence: 2, resumable: false } });
});

test('shows the audience the last words of a broadcast, however late they arrive', async () => {
  const { own, shown } = await openSession('Buoys');
  const broadcastId = await prepare(own);
  const { recorder, heard, stop } = await sendFrom(own, broadcastId);
  await heard('.xxxx.....');
  // Spoken before the end but kept on the device. It is sent a minute after the end, between
  // stopping and sealing, and must still appear at 2000 + 200 = 2200.
  recorder.record('.xxxx.....', true);
  await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  await stop(() => {
    // Here the clock keeps running from its new time, unlike in the tests where it is set and left
    // alone.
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
  ['a rehearsal if only a line from the evening is completed then', '.....', false],
  ['the talk if somebody speaks then', '.xxxx.....', true],
])(
  'treats a broadcast that stays open from the evening until after its planned start as %s',
  async (_, sound, isTalk) => {
    // The session is planned for one minute before the moment to which the clock jumps, so
    // whatever is spoken after the jump falls after the planned start.
    const morning = Date.now() + 14 * 60 * 60_000;
    const { own, shown } = await openSession('Fenders', new Date(morning - 60_000).toISOString());
    const broadcastId = await prepare(own);
    const device = await sendFrom(own, broadcastId);
    // The speech ends without silence, which leaves the line open. After the jump, five silent
    // frames merely complete this evening line, while '.xxxx.....' also contains new speech.
    await device.heard('.xxxx');
    vi.useFakeTimers({ toFake: ['Date'], now: morning });
    onTestFinished(() => void vi.useRealTimers());
    // Signs in again after the clock has jumped by fourteen hours and puts the new token into the
    // shared client, so the calls that follow use it.
    ({ accessToken: client.accessToken } = await client.signIn('sam@example.com'));
    await device.heard(sound);
    await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
    await device.stop();
    expect((await see(shown)).broadcast !== undefined).toBe(isTalk);
  },
);

/**
 * The rows below call this while the table is built, so their times count from the loading of the
 * tests and not from the start of the single test.
 */
const inHours = (hours: number) => new Date(Date.now() + hours * 60 * minuteMs).toISOString();

// The number is how many hours pass after the last words, followed by whether the broadcast is
// still live then. With four hours gone, a session planned in 15 hours is 11 hours away and keeps
// its broadcast; one planned in 17 hours is still 13 away and does not.
test.each<[string, number, boolean, string?]>([
  ['ends a broadcast in which nobody has spoken for three hours', 4, false],
  ['lets a broadcast run in which somebody spoke less than three hours ago', 2, true],
  ['lets a silent broadcast run while its session is planned', 3.5, true, inHours(0)],
  ['lets a silent broadcast run from twelve hours before its session', 4, true, inHours(15)],
  ['ends a silent broadcast more than twelve hours before its session', 4, false, inHours(17)],
])('%s', async (_, hours, isLive, startsAt) => {
  const { own, shown } = await openSession('Moles', startsAt);
  const device = await sendFrom(own, await prepare(own));
  await device.heard('.xxxx.....');
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + hours * 60 * minuteMs });
  onTestFinished(() => void vi.useRealTimers());
  // The restart makes the service meet the open broadcast under the new clock, without waiting for
  // hours.
  await client.restart();
  expect((await see(shown)).broadcast?.live ?? false).toBe(isLive);
});

test('opens a session whose rehearsal was ending when the service stopped', async () => {
  const { own, shown } = await openSession('Slips', new Date(Date.now() + minuteMs).toISOString());
  const broadcastId = await prepare(own);
  // Writes the record of a half-finished ending straight into the service's folder during the
  // restart. The state is closed again before the callback returns, so the service reads what was
  // written.
  await client.restart(() => {
    const state = new State(client.folder);
    const recording = { stretches: [], bindings: [], replay: {}, rehearsedUntil: Date.now() };
    state.table('broadcast_recording').put(broadcastId, recording);
    state.close();
  });
  expect(await see(shown)).toMatchObject({ broadcast: { live: true } });
  await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  expect((await see(shown)).session.live).toBeUndefined();
});

test('shows a talk that began early, even if its network was lost from before the planned start until after the end', async () => {
  const startsAt = new Date(Date.now() + 10_000).toISOString();
  const { own, shown } = await openSession('Wharves', startsAt);
  const broadcastId = await prepare(own);
  const device = await sendFrom(own, broadcastId);
  await device.heard('.xxxx.....');
  // Sixty silent frames take 12 seconds, so the second line begins 2000 + 12000 + 200 = 14200 ms
  // into the recording, after the start planned ten seconds ahead. It is sent only after the
  // broadcast has ended, and until then the service knows only the early line.
  device.recorder.record(`${'.'.repeat(60)}.xxxx.....`, true);
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 20_000 });
  onTestFinished(() => void vi.useRealTimers());
  await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  await device.stop(() => device.recorder.sendLate());
  expect((await see(shown)).broadcast).toMatchObject({ broadcastId });
});

test('hides what was recorded after the end of a broadcast, even if the device adds its recording later', async () => {
  const { own, shown } = await openSession('Gulls');
  const broadcastId = await prepare(own);
  // The device is recording before the broadcast ends, but it speaks and is attached afterwards.
  // The guest's stream therefore closes normally without a single line.
  const device = await startDevice();
  await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  await device.heard('.xxxx.....');
  await device.recordFor(own, broadcastId);
  const guest = await listen(shown);
  expect(await guest.closed).toBe(1000);
  expect(guest.lines()).toEqual([]);
  await device.stop();
});

test('plays only the part of an uploaded recording that was made during its broadcast', async () => {
  const { own, shown } = await openSession('Herons');
  const occurredAt = new Date().toISOString();
  const broadcastId = await prepare(own);
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse(occurredAt) + minuteMs });
  onTestFinished(() => void vi.useRealTimers());
  await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  // The upload lasts 180 seconds from about the start of the broadcast, which ended after 60. The
  // replay must offer these 60 seconds alone.
  const recording = { title: 'Herons', occurredAt, durationSec: 180 };
  const { moment } = await ask<{ moment: { id: string } }>('POST /moments', recording);
  await ask(`POST ${own}:attach-moment`, { momentId: moment.id, broadcastId });
  const durationMs = String(minuteMs);
  expect((await see(shown)).broadcast).toMatchObject({ replay: { audio: { durationMs } } });
});

test('keeps the audience in the live broadcast, also after its end, when an earlier recording is added', async () => {
  const { own, shown } = await openSession('Piers');
  const earlier = await startDevice();
  await earlier.heard('.xxxx.....');
  await earlier.stop();
  const broadcastId = await prepare(own);
  const live = await sendFrom(own, broadcastId);
  await live.heard('.xxxx.....');
  // The earlier recording gets a broadcast of its own with a higher sequence than the live one, so
  // the sequence alone must not decide what the audience sees.
  await earlier.recordFor(own);
  expect(await see(shown)).toMatchObject({ broadcast: { broadcastId } });
  await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  await live.stop();
  expect(await see(shown)).toMatchObject({ broadcast: { broadcastId } });
});

test('shows guests a talk that another device continues after the first one has recorded it from the record page', async () => {
  const { own, shown } = await openSession('Weirs');
  // Nobody has prepared a broadcast here: attaching the recording opens one, and its id is read
  // from the audience's page. It has to be possible to resume it like a prepared one.
  const first = await sendFrom(own);
  await first.heard('.xxxx.....');
  const { broadcastId } = (await see(shown)).broadcast;
  await prepare(own, { resumeBroadcastId: broadcastId });
  await first.stop();
  const second = await sendFrom(own, broadcastId);
  const guest = await listen(shown);
  await second.heard('.xxxx.....');
  await expect.poll(guest.lines).toHaveLength(1);
});

test('assigns a video to the first recording if the clock of its device was set back', () => {
  // The video claims to be from 900, before either recording began at 1000 and 2000. It falls to
  // the first one instead of to none.
  expect(indexOfFilmedPart([{ startedAtMs: 1000 }, { startedAtMs: 2000 }], 900)).toBe(0);
});

type Device = Awaited<ReturnType<typeof startDevice>>;

/** Returns what happens during a session. The clock stands still, except while somebody speaks or `wait` is called. */
async function openStage(startsInMs: number) {
  // The session is created before the clock is frozen, so its start lies `startsInMs` after the
  // real time of that moment.
  const { own, shown } = await openSession(
    'Quays',
    new Date(Date.now() + startsInMs).toISOString(),
  );
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() });
  onTestFinished(() => void vi.useRealTimers());
  const wait = (ms: number) => void vi.setSystemTime(Date.now() + ms);
  // Set by goLive and read by end, so end closes the broadcast that was begun last, whichever
  // device is still recording.
  let broadcastId = '';
  /** Speaks for two seconds per line. With `isOffline`, the sound stays on the device until `sendLate`. */
  async function speak({ recorder, heard }: Device, lines: number, isOffline = false) {
    // The clock moves first, because the sound is meant to have been spoken up to the present
    // moment. Three lines move it by 6000 ms.
    wait(lines * 2000);
    const spokenAtMs = Date.now();
    // The sound is held back at first even when online and then sent in one go, so that all of it
    // arrives at the same set time.
    recorder.record('.xxxx.....'.repeat(lines), true);
    if (isOffline) return;
    recorder.sendLate();
    await heard('');
    // `expect.poll` moves the clock on.
    vi.setSystemTime(spokenAtMs);
  }
  async function goLive() {
    broadcastId = await prepare(own);
    return sendFrom(own, broadcastId);
  }
  const end = () => ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
  // A complete broadcast on a new device: begin, speak, end, stop.
  async function talk(lines: number) {
    const device = await goLive();
    await speak(device, lines);
    await end();
    await device.stop();
  }
  async function countLines() {
    // A session that shows the audience no transcript counts as zero lines.
    const { segments = [] } = (await see(shown)).transcript ?? {};
    return segments.length;
  }
  return { own, wait, speak, goLive, end, talk, countLines };
}

type Stage = Awaited<ReturnType<typeof openStage>>;

/** Adds a file to the conversation of a device whose live sound is incomplete. */
async function addRecording({ momentId }: Device, duration_sec: number) {
  const about = { mime_type: 'audio/mpeg', duration_sec };
  // The stored bytes are a mere placeholder text; the length of the file is told by the duration
  // given with it.
  const asset_id = await client.store(Buffer.from(`${duration_sec} seconds`), about);
  const source = { type: 'SOURCE_TYPE_AUDIO', asset_id };
  await ask(`POST /moments/${momentId}/sources`, { source, realtime_audio_incomplete: true });
}

/** Closes a laptop during its broadcast, and opens it after a colleague has ended the broadcast. */
async function sleepUntilItIsOver({ goLive, speak, wait, end }: Stage) {
  // The laptop speaks one line, sleeps for ten minutes and speaks five more lines a minute after
  // the end. If the session is planned five seconds ahead, that first line is over after two
  // seconds and counts as a sound check.
  const laptop = await goLive();
  await speak(laptop, 1);
  wait(10 * minuteMs);
  await end();
  wait(minuteMs);
  await speak(laptop, 5);
  await laptop.stop();
}

// Each row gives the end of the title, the number of lines that guests may see, what happens on
// the stage, and how far ahead the session is planned, which is zero if left out.
test.each<[string, number, (stage: Stage) => Promise<unknown>, number?]>([
  [
    'nothing that was said after a laptop had slept while a colleague ended its broadcast',
    1,
    sleepUntilItIsOver,
  ],
  ['nothing if that laptop had only sent a sound check', 0, sleepUntilItIsOver, 5000],
  [
    'nothing of the recording of that laptop if it is added only after its end',
    0,
    async ({ own, speak, wait }) => {
      const broadcastId = await prepare(own);
      const laptop = await startDevice();
      await speak(laptop, 1);
      wait(10 * minuteMs);
      await ask(`POST ${own}/broadcasts/${broadcastId}:complete`, {});
      wait(minuteMs);
      await speak(laptop, 5);
      await laptop.stop();
      await laptop.recordFor(own, broadcastId);
    },
  ],
  [
    'the talk without the sound check before it',
    1,
    async ({ talk, wait }) => {
      // Two lines are broadcast and ended well before the planned start, the third after it in a
      // new broadcast. Only the latter is the talk.
      await talk(2);
      wait(5 * minuteMs);
      await talk(1);
    },
    5 * minuteMs,
  ],
  [
    'the whole talk if it began early',
    3,
    async ({ goLive, speak, wait, end }) => {
      // Unlike in the row before, one broadcast runs from before the planned start until after it,
      // so its early line belongs to the talk as well: 1 + 2 = 3.
      const talk = await goLive();
      await speak(talk, 1);
      wait(5 * minuteMs);
      await speak(talk, 2);
      await end();
      await talk.stop();
    },
    5 * minuteMs,
  ],
  [
    'the talk up to its end if its network failed before, and its speaker records on',
    3,
    async ({ goLive, speak, end, countLines }) => {
      const talk = await goLive();
      await speak(talk, 1);
      // These two lines stay on the device until it speaks again after the end. They were spoken
      // before the end and count, while the five that follow do not.
      await speak(talk, 2, true);
      await end();
      await speak(talk, 5);
      // Until the recording has ended, only the line that had arrived before the end is certainly public.
      expect(await countLines()).toBe(1);
      await talk.stop();
    },
  ],
  [
    'the whole talk if it ended without a network',
    3,
    async ({ goLive, speak, wait, end }) => {
      const talk = await goLive();
      await speak(talk, 1);
      await speak(talk, 2, true);
      // The end comes five minutes after the last words, and the two missing lines arrive only
      // when the device stops. All three are part of the talk.
      wait(5 * minuteMs);
      await end();
      await talk.stop(() => talk.recorder.sendLate());
    },
  ],
  [
    'the talk after a pause up to its end, even if the service learns only then that the pause is over',
    3,
    async ({ goLive, speak, wait, end }) => {
      const talk = await goLive();
      await speak(talk, 1);
      await talk.recorder.control('PAUSE');
      await talk.recorder.seal('PAUSE');
      wait(minuteMs);
      // Two lines are spoken before the end.
      wait(4000);
      await end();
      await talk.recorder.goOn('RESUME');
      // Recorded without moving the clock, which the wait of 4000 ms has already done for these
      // two lines. They reach the service only after the end, together with the five lines that
      // were spoken later.
      talk.recorder.record('.xxxx.....'.repeat(2), true);
      await speak(talk, 5);
      await talk.stop();
    },
  ],
  [
    'nothing that was said after a pause in which the broadcast ended, even if the conversation gets another recording',
    1,
    async ({ goLive, speak, wait, end }) => {
      const talk = await goLive();
      await speak(talk, 1);
      await talk.recorder.control('PAUSE');
      await talk.recorder.seal('PAUSE');
      wait(minuteMs);
      await end();
      await talk.recorder.goOn('RESUME');
      await speak(talk, 5);
      // The last line never arrives live.
      await speak(talk, 1, true);
      // The live sound stays incomplete for good, and a file takes its place in the conversation.
      // The words after the pause must stay hidden in this case too.
      talk.recorder.lose();
      await talk.stop();
      await addRecording(talk, 60);
    },
  ],
  [
    'the talk up to its end if its live sound failed before, and its speaker records on',
    4,
    async ({ goLive, speak, end }) => {
      const talk = await goLive();
      await speak(talk, 1);
      await speak(talk, 10, true);
      await end();
      await speak(talk, 5, true);
      talk.recorder.lose();
      await talk.stop();
      // Sixteen lines of two seconds are 32 seconds, so the file is as long as the whole
      // recording. The broadcast ended after the first eleven lines, at 22 seconds.
      await addRecording(talk, 32);
    },
  ],
  [
    'nothing that a speaker said alone after a pause in which a colleague had taken over',
    2,
    async ({ goLive, speak, wait, end }) => {
      const first = await goLive();
      await speak(first, 1);
      await first.recorder.control('PAUSE');
      await first.recorder.seal('PAUSE');
      wait(minuteMs);
      // Ends the first device's broadcast during its pause. The colleague then goes live in a new
      // one, and the next `end` closes that one.
      await end();
      const second = await goLive();
      await speak(second, 2);
      await first.recorder.goOn('RESUME');
      // Spoken while the colleague's broadcast runs, but by a device that no longer belongs to it.
      // Guests get the colleague's two lines alone.
      await speak(first, 4, true);
      await end();
      await Promise.all([first.stop(() => first.recorder.sendLate()), second.stop()]);
    },
  ],
  [
    'the talk if somebody goes live again by mistake',
    3,
    async ({ talk, wait }) => {
      // A single line a minute later must not push out the talk of three lines. In the next row
      // two lines that follow after five minutes do replace the three before them.
      await talk(3);
      wait(minuteMs);
      await talk(1);
    },
  ],
  [
    'the afternoon’s talk if it repeats the one of the morning',
    2,
    async ({ talk, wait }) => {
      await talk(3);
      wait(5 * minuteMs);
      await talk(2);
    },
  ],
  [
    'a better recording that is added afterwards',
    3,
    async ({ own, talk, speak }) => {
      const better = await startDevice();
      await speak(better, 3);
      await better.stop();
      await talk(2);
      // Recorded before the talk and attached without a broadcast id, so it gets a broadcast of
      // its own, whose three lines replace the two that were sent live.
      await better.recordFor(own);
    },
  ],
])('gives guests %s', async (_, lines, play, startsInMs = 0) => {
  const stage = await openStage(startsInMs);
  await play(stage);
  expect(await stage.countLines()).toBe(lines);
});

test.each(['broadcast_recording', 'conference_broadcast'])(
  'keeps a talk public until its real end if an earlier end fails while the service stores a %s',
  async (failingKind) => {
    const { goLive, speak, end, countLines } = await openStage(0);
    const talk = await goLive();
    await speak(talk, 1);
    // The real method is kept so that the replacement can pass on items of other kinds. Only the
    // chosen kind fails, which breaks off the ending at a different step in each run.
    const write = Items.prototype.write;
    const writes = vi.spyOn(Items.prototype, 'write').mockImplementation(function (
      this: Items,
      item,
    ) {
      if (item.kind === failingKind) throw new Error('The disk is full');
      write.call(this, item);
    });
    const failures = vi.spyOn(console, 'error').mockReturnValue();
    // The failed call makes the check of the status inside `ask` throw, and its message contains
    // the word 'status'.
    await expect(end()).rejects.toThrow('status');
    for (const spy of [writes, failures]) spy.mockRestore();
    // The broadcast goes on after the failed end. One line before it and three after it are
    // public, the last three come after the real end, so four remain.
    await speak(talk, 3);
    await end();
    await speak(talk, 3);
    await talk.stop();
    expect(await countLines()).toBe(4);
  },
);
