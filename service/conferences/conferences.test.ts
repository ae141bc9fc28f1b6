/*
 * Starts a separate service for each test and checks the conference calls over HTTP and WebSocket
 * connections. Audience requests go through `ask`, while organizer requests call `client.ask`
 * directly, so a test can change a conference on one side and observe the effect on the other.
 * Tests about the sample talk find a live session, open it to start the talk and then follow its
 * events. Where time matters, only `Date` is faked: the service sees a later time while its timers
 * and sockets keep running.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { RunEventSchema } from '#schema/agent/summary/v1/run_events_pb.ts';
import { StreamConferenceSessionEventsRequestSchema } from '#schema/vorlane/conference/v1/session_event_pb.ts';
import { TestClient } from '../testClient.ts';
import { expectUsableSlug } from './addConference.ts';

let client: TestClient;

interface Session {
  sessionId: string;
  title: string;
  startsAt: string;
  live?: boolean;
  hasMinutes?: boolean;
}
interface Detail {
  session: Session;
  broadcast: { broadcastId: string; live?: boolean; hasMinutes?: boolean };
  transcript?: { segments: { segmentId: string; text: string }[] };
  documents?: { language: string }[];
}

/** Sends a request as a guest who is not signed in. */
const ask = async <Body>(call: string, body?: object) =>
  (await client.ask(call, body, '')).body as Body;

// Each test gets a new service, because the sample talk is not repeated until some minutes after its end.
beforeEach(async () => {
  client = new TestClient();
  await client.start();
});
afterEach(async () => {
  // Restores the real clock even if a test failed halfway, so that neither the shutdown nor the
  // next test runs with a shifted date.
  vi.useRealTimers();
  await client.stop();
});

/**
 * Reads the sessions embedded in the conference page. That page holds only the first page of
 * sessions, so a session further down would not be found here.
 */
async function sessionsOf(slug: string) {
  const page = await ask<{ sessions: { sessions: Session[] } }>(`GET /conferences/${slug}`);
  return page.sessions.sessions;
}

/**
 * The query is appended unchanged, so it must bring its own question mark.
 */
const readSession = async (slug: string, { sessionId }: Session, query = '') =>
  (await ask<{ detail: Detail }>(`GET /conferences/${slug}/sessions/${sessionId}${query}`)).detail;

/**
 * Opens the event stream only. The caller must then send a request that says where to begin.
 */
const follow = ({ sessionId }: Session) =>
  client.connect(
    `/ws/conferences/harbour-day/sessions/${sessionId}/events`,
    'vorlane.v1.conference-session-events',
    StreamConferenceSessionEventsRequestSchema,
    RunEventSchema,
    '',
  );

test('closes the event stream of a session when the session is unpublished', async () => {
  // A session whose sample talk is due counts as live before any broadcast exists, so this filter
  // already finds it.
  const [session] = (await sessionsOf('harbour-day')).filter(({ live }) => live);
  // Opening the session starts the talk, which gives the stream something to follow.
  await readSession('harbour-day', session!);
  const listener = await follow(session!);
  listener.send({ broadcastId: 0n });
  // Waits until events arrive. This proves that the stream was accepted, so the later close can't
  // be a refused connection.
  await expect.poll(() => listener.messages.length).toBeGreaterThan(0);

  const own = await client.ask('GET /organizer/conferences');
  const { conferences } = own.body as { conferences: { slug: string; conferenceId: string }[] };
  const { conferenceId } = conferences.find(({ slug }) => slug === 'harbour-day')!;
  const path = `/organizer/conferences/${conferenceId}/sessions`;
  const { sessions } = (await client.ask(`GET ${path}`)).body as {
    sessions: { sessions: { sessionId: string; etag: string }[] };
  };
  // The publish request has to name the etag it expects, so the current one is read from the
  // organizer's list first.
  const { etag } = sessions.sessions.find(({ sessionId }) => sessionId === session!.sessionId)!;
  const change = { expectedEtag: etag, published: false };
  await client.ask(`POST ${path}/${session!.sessionId}:publish`, change);
  // In the WebSocket standard, 1008 means a policy violation, whereas a stream that simply ends
  // closes with 1000.
  expect(await listener.closed).toBe(1008);
});

test('starts the sample talk when somebody opens its session, and shows its minutes afterwards', async () => {
  const [session] = (await sessionsOf('harbour-day')).filter(({ live }) => live);
  const { broadcast } = await readSession('harbour-day', session!);
  expect(broadcast).toMatchObject({ live: true });

  const tooLate = await follow(session!);
  // The talk has only just begun, so it can't have reached event 7000. Such a starting point is
  // refused.
  tooLate.send({ afterSequence: 7000n });
  expect(await tooLate.closed).toBe(1008);

  const listener = await follow(session!);
  listener.send({ broadcastId: 0n });
  // Jumps five minutes ahead so that the talk ends without the test waiting for it.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 5 * 60_000 });
  expect(await listener.closed).toBe(1000);
  const events = listener.messages.map(({ event }) => event.case);
  const sequences = listener.messages.map(({ sequence }) => Number(sequence));
  // The set drops duplicates and the sort restores the order, so only strictly ascending numbers
  // pass: 1, 2, 5 is accepted, but 1, 2, 2 and 1, 3, 2 are not.
  expect(sequences).toEqual([...new Set(sequences)].sort((one, other) => one - other));
  expect(new Set(events)).toEqual(
    new Set(['asrPartial', 'asrFinal', 'liveSummary', 'sessionCompleted']),
  );

  const read = () => readSession('harbour-day', session!, '?languages=fr&languages=en');
  // The minutes appear some time after the talk has ended, so the session is read repeatedly for
  // up to 60 seconds.
  await vi.waitUntil(async () => (await read()).broadcast.hasMinutes, 60_000);
  const { transcript, documents } = await read();
  // Each final line becomes one segment of the transcript. Partial lines add none.
  expect(transcript!.segments).toHaveLength(events.filter((event) => event === 'asrFinal').length);
  expect(documents!.map(({ language }) => language)).toEqual(['fr', 'en']);

  // `Date.now()` is already faked here, so the 11 minutes are added to the earlier jump of five.
  // That is long enough for the talk to be repeated as a second broadcast.
  vi.setSystemTime(Date.now() + 11 * 60_000);
  const again = await readSession('harbour-day', session!);
  expect(again.broadcast).toMatchObject({ live: true, sequence: 2 });
  // Without an id, the session now shows the new broadcast. The earlier one must stay readable
  // under its own id, with its transcript unchanged.
  const earlier = await readSession(
    'harbour-day',
    session!,
    `?broadcast_id=${broadcast.broadcastId}`,
  );
  expect(earlier.transcript).toEqual(transcript);
});

test('keeps a recording that was added to the session of the sample talk, also after a restart', async () => {
  const [session] = (await sessionsOf('harbour-day')).filter(({ live }) => live);
  const read = async () => (await readSession('harbour-day', session!)).broadcast;
  const { conferences } = (await client.ask('GET /organizer/conferences')).body as {
    conferences: { slug: string; conferenceId: string }[];
  };
  const { conferenceId } = conferences.find(({ slug }) => slug === 'harbour-day')!;
  const own = `POST /organizer/conferences/${conferenceId}/sessions/${session!.sessionId}`;
  await client.ask(`${own}:attach-moment`, { momentId: '1' });
  const added = await read();
  // An hour later, the sample talk would have ended and have minutes.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60 * 60_000 });
  // The clock is moved before the restart, so the service already starts with the later time.
  await client.restart();
  expect(await read()).toEqual(added);
  // Once the recording is detached, the session has no broadcast left, and reading it starts the
  // sample talk again.
  await client.ask(`${own}:detach-moment`, added);
  expect(await read()).toMatchObject({ live: true });
});

test('moves the sample conference to the current day', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3 * 24 * 60 * 60_000 });
  await client.restart();
  await vi.waitUntil(async () => {
    const sessions = await sessionsOf('harbour-day');
    const talk = sessions.find(({ title }) => title.startsWith('What the tide'));
    const age = Date.now() - Date.parse(talk?.startsAt ?? '');
    // Accepts only a start within the last 30 minutes. A talk that begins in five minutes has an
    // age of -300,000 and fails, as does one that still has its old date.
    return age >= 0 && age <= 30 * 60_000;
  }, 60_000);
});

test('keeps the times of the sample conference after an organizer has added a session', async () => {
  const { conferences } = (await client.ask('GET /organizer/conferences')).body as {
    conferences: { slug: string; conferenceId: string }[];
  };
  const { conferenceId } = conferences.find(({ slug }) => slug === 'harbour-day')!;
  const path = `/organizer/conferences/${conferenceId}/sessions`;
  const session = { title: 'My own talk', startsAt: '2030-01-01T09:00:00Z' };
  await client.ask(`POST ${path}`, { session });
  const planned = (await client.ask(`GET ${path}`)).body;
  // The previous test shows that a restart at a later time moves the sample sessions. Here the
  // added session must prevent that.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3 * 60 * 60_000 });
  await client.restart();
  expect((await client.ask(`GET ${path}`)).body).toEqual(planned);
});

test('serves the parts of a replay, and any range of bytes in them', async () => {
  const [session] = await sessionsOf('sharing-streets');
  const { broadcast } = await readSession('sharing-streets', session!);
  const address = `/conferences/sharing-streets/sessions/${session!.sessionId}/broadcasts/${broadcast.broadcastId}`;
  const { access } = await ask<{ access: { parts: { playbackUrl: string }[] } }>(
    `GET ${address}/replay-access?kind=CONFERENCE_REPLAY_MEDIA_KIND_VIDEO`,
  );
  expect(access.parts.length).toBeGreaterThan(1);
  // Replaces the digits at the end of the address, which are the broadcast id, so that only this
  // part of the path is wrong.
  const unknown = address.replace(/\d+$/, 'last');
  expect((await client.ask(`GET ${unknown}/replay-access`, undefined, '')).status).toBe(404);
  // Both ends of a range are included, so this asks for four bytes. An MP4 file begins with a
  // four-byte size followed by `ftyp`, so the text below confirms the offset too.
  const part = await fetch(access.parts[1]!.playbackUrl, { headers: { Range: 'bytes=4-7' } });
  expect(part.status).toBe(206);
  expect(part.headers.get('access-control-allow-origin')).toBe('*');
  expect(await part.text()).toBe('ftyp');
});

test('keeps a separate chat for each user and guest, and answers a repeated question only once', async () => {
  const [session] = await sessionsOf('sharing-streets');
  const chat = `http://localhost:${client.port}/api/v1/conferences/sharing-streets/sessions/${session!.sessionId}/chat`;
  const first = await fetch(`${chat}/history`);
  // The first reply gives the guest a cookie. Sending it back ties the later requests to the same
  // conversation.
  const headers = { cookie: first.headers.get('set-cookie')!, 'content-type': 'application/json' };
  const { conversationId } = (await first.json()) as { conversationId: string };
  const asked = { message: 'What about drill bits?', conversationId, idempotency: { key: 'one' } };
  const question = { method: 'POST', headers, body: JSON.stringify(asked) };
  const messagesOf = async (visitor: HeadersInit, query = '') => {
    const history = await (await fetch(`${chat}/history${query}`, { headers: visitor })).json();
    return (history as { messages?: { role: string }[] }).messages ?? [];
  };
  const answering = await fetch(`${chat}:stream`, question);
  // `fetch` resolves before the body has been read, so at this point only the question is stored.
  expect(await messagesOf(headers)).toHaveLength(1);
  const answer = await answering.text();
  expect(answer).toContain('Drill bits. I keep a tin at the door');
  // The same key returns the stored answer, and the history stays at two messages despite two
  // requests.
  expect(await (await fetch(`${chat}:stream`, question)).text()).toBe(answer);
  expect(await messagesOf(headers)).toHaveLength(2);
  expect(await messagesOf({})).toHaveLength(0);
  const [last] = await messagesOf(headers, '?page.limit=1');
  expect(last!.role).toBe('CONFERENCE_CHAT_MESSAGE_ROLE_ASSISTANT');

  // When a guest signs in, their questions move to the account, also one that is still being answered. The cookie no
  // longer gives access to them.
  const authorization = `Bearer ${client.accessToken}`;
  // A new key turns the same words into a new question.
  const body = JSON.stringify({ ...asked, idempotency: { key: 'two' } });
  const late = await fetch(`${chat}:stream`, { ...question, body });
  // The two earlier messages and the open question make three. The answer must follow them to the
  // account and becomes the fourth.
  expect(await messagesOf({ ...headers, authorization })).toHaveLength(3);
  await late.text();
  expect(await messagesOf({ authorization })).toHaveLength(4);
  expect(await messagesOf(headers)).toHaveLength(0);
  // A made-up cookie gives no access to a conversation, even if it contains the id of a user.
  const { body: account } = await client.ask('GET /users/me');
  expect(await messagesOf({ cookie: `visitor=${String(account.id)}` })).toEqual([]);
  const other = await fetch(`${chat}/history`);
  const next = { ...headers, cookie: other.headers.get('set-cookie')! };
  // The body still names the first guest's conversation, but the cookie belongs to another guest.
  const foreign = await fetch(`${chat}:stream`, { ...question, headers: next });
  expect(await foreign.json()).toMatchObject({ code: 'CONFERENCE_CHAT_NOT_FOUND' });

  const quoting = { message: 'Why?', transcript: { segment_id: 'gone' } };
  const path = `POST /conferences/sharing-streets/sessions/${session!.sessionId}/chat:stream`;
  expect(await ask(path, quoting)).toMatchObject({ code: 'CONFERENCE_CHAT_TRANSCRIPT_STALE' });
  // The sentence has 14 characters including its final space, so the message is 140,000 characters
  // long.
  const endless = { message: 'Why is it so? '.repeat(10_000) };
  expect(await ask(path, endless)).toMatchObject({ code: 'CONFERENCE_CHAT_TOO_LONG' });
});

test('hides unpublished sessions from the audience', async () => {
  const { body } = await client.ask('GET /organizer/conferences');
  const [own] = (body.conferences as { conferenceId: string; slug: string }[]).filter(
    ({ slug }) => slug === 'harbour-day',
  );
  const page = (await client.ask(`GET /organizer/conferences/${own!.conferenceId}`)).body as {
    sessions: { sessions: (Session & { published?: boolean })[] };
  };
  const draft = page.sessions.sessions.find(({ published }) => !published)!;
  expect(await sessionsOf('harbour-day')).not.toContainEqual(
    expect.objectContaining({ title: draft.title }),
  );
  // Leaving a draft out of the list isn't enough: its direct address must also answer 404.
  const hidden = `GET /conferences/harbour-day/sessions/${draft.sessionId}`;
  expect((await client.ask(hidden)).status).toBe(404);
});

test.each(['manage', 'guide', '2026', 'two words', ''])(
  'refuses “%s” as the slug of a conference',
  (slug) => {
    expect(() => expectUsableSlug(slug)).toThrow('cannot be called');
  },
);
