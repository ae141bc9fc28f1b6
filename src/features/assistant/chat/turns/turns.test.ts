/*
 * Plays whole turns against a local HTTP server, so that requests, event streams, retries and
 * errors pass through the real transport. Each test puts a script of replies in `parts`. The
 * server stores the body of a request in `requests` and uses the number of stored bodies to pick
 * the reply. Where time limits matter, the replies themselves move a faked `Date`, while the waits
 * between attempts run in real time.
 */
import { once } from 'node:events';
import { createServer, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { json } from 'node:stream/consumers';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { resetSession } from '#transport/session/generation.ts';
import type { ChatInput } from '../input.ts';

let server: Server;
let chat: typeof import('./turns.ts');
let failures: typeof import('./turnFailures.ts');

/** How the server responds to each request. The last entry is used for all further requests. */
let parts: ((reply: ServerResponse) => void)[];
let requests: Record<string, unknown>[];

beforeAll(async () => {
  // On a busy machine, the client could send a request over a connection that the server is just closing as idle.
  server = createServer({ keepAliveTimeout: 0 }, async (request, reply) => {
    requests.push((await json(request)) as Record<string, unknown>);
    // The body is already stored, so the first request plays `parts[0]`. A test that clears
    // `requests` therefore also restarts its script.
    (parts[requests.length - 1] ?? parts.at(-1)!)(reply);
  }).listen(0);
  await once(server, 'listening');
  const apiOrigin = `http://localhost:${(server.address() as AddressInfo).port}`;
  vi.stubGlobal('vorlaneBuild', { target: 'shell', apiOrigin, siteOrigin: apiOrigin });
  // Imported only now, because the origin in the stubbed global contains the port, which is known
  // once the server listens.
  chat = await import('./turns.ts');
  failures = await import('./turnFailures.ts');
});
afterAll(() => {
  vi.unstubAllGlobals();
  // `close` waits for open connections, and the reply in the abort test is never ended, so the
  // connections are cut first.
  server.closeAllConnections();
  server.close();
});
beforeEach(() => {
  requests = [];
  vi.spyOn(Math, 'random').mockReturnValue(0);
});
afterEach(() => void vi.useRealTimers());

/**
 * The blank line ends an event. `JSON.stringify` escapes line breaks within a text, so an event
 * always fits on one `data:` line.
 */
const sendEvents = (reply: ServerResponse, ...events: object[]) =>
  reply.write(events.map((event) => `data: ${JSON.stringify(event)}\n\n`).join(''));

/** Sends events and closes the stream. Without a `completed` event, the turn counts as interrupted. */
const breakOff =
  (...events: object[]) =>
  (reply: ServerResponse) => {
    sendEvents(reply, ...events);
    reply.end();
  };
const answer = breakOff({ completed: { answer: 'Yes' } });
const refuse =
  (status: number, body: object = {}) =>
  (reply: ServerResponse) =>
    reply.writeHead(status).end(JSON.stringify(body));

const input: ChatInput = { display_text: 'Hi', content: [{ type: 'text', text: 'Hi' }] };
/**
 * With an image, `patientDelay` neither applies the limit of one minute nor calls `onRetry`.
 */
const withPicture: ChatInput = { ...input, content: [{ type: 'image', asset_id: 5 }] };

const proposal = {
  proposalId: 'p 1',
  sessionId: 's1',
  decision: 'approve',
  executionMode: 'ask',
} as const;

test('resumes an interrupted turn after the last event, and passes on no event twice', async () => {
  let connection: ServerResponse;
  parts = [
    (reply) => {
      connection = reply;
      sendEvents(reply, { sessionId: 's1', sequence: 1, delta: { text: 'On' } });
      sendEvents(reply, { sequence: 2, delta: { text: 'ce' } });
    },
    (reply) => {
      sendEvents(reply, { sequence: 2, delta: { text: 'ce' } }, { toolCall: { callId: 'c1' } });
      sendEvents(reply, { sequence: 3, completed: { answer: 'Once' } });
      sendEvents(reply, { sequence: 4, delta: { text: '!' } });
      reply.end();
    },
  ];
  const received: unknown[] = [];
  const result = await chat.chatWithProfileStream({
    input,
    onSessionId: (id) => received.push(id),
    onDelta(text) {
      received.push(text);
      // The cursor moves to 2 before this listener runs, so the next request asks for the events
      // after 2 although the connection breaks here.
      if (text === 'ce') connection.destroy();
    },
    onToolCall: ({ call_id }) => received.push(call_id),
  });
  // The repeated event 2 is skipped, while the tool call passes because it has no number. The '!'
  // arrives since reading goes on after `completed` until the stream closes.
  expect(received).toEqual(['s1', 'On', 'ce', 'c1', '!']);
  expect(result).toMatchObject({ session_id: 's1', answer: 'Once' });
  const [first, second] = requests;
  expect(first).toMatchObject({
    content: [{ inputText: 'Hi' }],
    includeToolEvents: true,
    executionMode: 'PROFILE_CHAT_EXECUTION_MODE_ASK',
  });
  expect(second).toEqual({ ...first, sessionId: 's1', afterSequence: 2 });
});

const oneEvent = breakOff({ sequence: 1, delta: { text: 'a' } });
const failed = breakOff({ failed: { error: { code: 'QUOTA_EXCEEDED', message: 'No more' } } });

/**
 * This page comes with status 200, so the status alone doesn't show that the call has failed.
 */
const hotelPage = (reply: ServerResponse) =>
  void reply.writeHead(200, { 'Content-Type': 'text/html' }).end('<h1>Welcome</h1>');

// The last column tells whether a retry must keep the idempotency key. A 404 counts as an
// interrupted turn only after a numbered event: `oneEvent` moves the cursor to 1, whereas for the
// unknown thread it is still 0 and the original failure is passed on.
test.each([
  ['an unknown thread', [refuse(404)], 'HttpFailure', false],
  [
    'a turn that is no longer kept',
    [oneEvent, refuse(404, { code: 'GONE' })],
    'ProfileChatClientError',
    true,
  ],
  ['a fault of the service', [refuse(500)], 'HttpFailure', true],
  ['the sign-in page of a hotel', [hotelPage], 'HttpFailure', true],
  [
    'a busy service that asks not to try again',
    [refuse(503, { retry: { retryable: false } })],
    'HttpFailure',
    true,
  ],
  ['a failed turn', [failed], 'ReportedFailure', false],
  ['an event that cannot be read', [breakOff({ delta: 'text' })], 'Error', true],
])('%s ends the call', async (_, played, name, mayGoOn) => {
  parts = played;
  const failure = await chat.chatWithProfileStream({ input }).catch((reason: unknown) => reason);
  expect(failure).toMatchObject({ name });
  expect(failures.isNonTerminalChatError(failure)).toBe(mayGoOn);
  // The server would repeat its last reply for a further attempt, so an unwanted retry shows up as
  // a higher count.
  expect(requests).toHaveLength(played.length);
});

/** The service is busy until a minute has passed, and once more after that. */
const busyForAMinute = [
  refuse(503),
  refuse(429),
  (reply: ServerResponse) => {
    vi.setSystemTime(Date.now() + 60_000);
    refuse(503)(reply);
  },
  answer,
];

test('retries for a minute if the service is busy, but longer if the question has files', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  parts = busyForAMinute;
  const onRetry = vi.fn();
  await expect(chat.chatWithProfileStream({ input, onRetry })).rejects.toMatchObject({
    name: 'ProfileChatClientError',
  });
  // The minute starts at the first 503. The third reply moves the clock to exactly 60 s, which
  // reaches the limit before `onRetry` could be called with 3.
  expect(onRetry.mock.calls).toEqual([[1], [2]]);

  requests = [];
  await chat.chatWithProfileStream({ input: withPicture, onRetry });
  expect(requests).toHaveLength(4);
  expect(onRetry).toHaveBeenCalledTimes(2);
});

test('retries for another minute if the service is busy again after it has accepted the turn', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const answerForAMinute = (reply: ServerResponse) => {
    vi.setSystemTime(Date.now() + 60_000);
    oneEvent(reply);
  };
  // The broken stream clears the start of the busy time, so the second 503 begins at 0 s. Without
  // that, it would count as 60 s and end the turn.
  parts = [refuse(503), answerForAMinute, refuse(503), answer];
  await expect(chat.chatWithProfileStream({ input })).resolves.toMatchObject({ answer: 'Yes' });
});

test('after a long sleep, resumes only a turn that the service has accepted', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const sleepAnd = (part: (reply: ServerResponse) => void) => (reply: ServerResponse) => {
    // The clock jumps while the request is under way, so the next attempt finds that the last one
    // began 11 minutes ago.
    vi.setSystemTime(Date.now() + 11 * 60_000);
    part(reply);
  };
  parts = [sleepAnd(breakOff({ sessionId: 's1', sequence: 1 })), answer];
  await expect(chat.chatWithProfileStream({ input })).resolves.toMatchObject({ answer: 'Yes' });

  requests = [];
  parts = [sleepAnd(refuse(503)), answer];
  // The picture rules out the limit for a busy service, so the error comes from the check for a
  // long sleep.
  await expect(chat.chatWithProfileStream({ input: withPicture })).rejects.toMatchObject({
    name: 'ProfileChatClientError',
  });
  expect(requests).toHaveLength(1);
});

test("rejects with the caller's reason if the caller aborts the turn", async () => {
  // The stream stays open, so nothing but the abort can end this turn.
  parts = [(reply) => void sendEvents(reply, { delta: { text: 'a' } })];
  const control = new AbortController();
  const turn = chat.chatWithProfileStream({
    input,
    signal: control.signal,
    onDelta: () => control.abort(new Error('thread closed')),
  });
  await expect(turn).rejects.toThrow('thread closed');
  expect(requests).toHaveLength(1);
});

test('does not send a text beyond the limit', async () => {
  // One wave is a single visible character, but two code points and four UTF-16 units. The whole
  // text is just within the limit, as one more character is refused.
  const wave = '👋🏽'.repeat(3000);
  const long = (text: string) => ({ ...input, content: [{ type: 'text' as const, text }] });
  parts = [answer];
  await chat.chatWithProfileStream({ input: long(wave) });
  const refused = chat.chatWithProfileStream({ input: long(`${wave}.`) });
  await expect(refused).rejects.toMatchObject({ name: 'ProfileChatClientError' });
  expect(requests).toHaveLength(1);
});

test.each([
  [oneEvent, 6, 'ProfileChatClientError'],
  [refuse(503), 1, 'HttpFailure'],
])('gives up on a proposal after some attempts', async (part, attempts, name) => {
  parts = [part];
  const resolved = chat.resolveProfileChatToolProposal({ ...proposal, arguments: { a: null } });
  await expect(resolved).rejects.toMatchObject({ name });
  // `briefDelay` retries only broken streams, so a 503 ends the call at once. Attempts count from
  // 0, so the sixth failure is attempt 5 and the last.
  expect(requests).toHaveLength(attempts);
  expect(requests.at(-1)).toMatchObject({
    decision: 'PROFILE_CHAT_TOOL_PROPOSAL_DECISION_APPROVE',
    arguments: { a: null },
  });
});

test.each([
  [refuse(204), undefined],
  [refuse(200, { session_id: '' }), undefined],
  [(reply: ServerResponse) => reply.end('stopped'), undefined],
  [refuse(200, { session_id: 's1' }), 's1'],
])('returns the thread of a stopped turn if the service sends it', async (part, sessionId) => {
  parts = [part];
  // `refuse` also plays successful replies here. A 204 has no body and 'stopped' is not a record,
  // so neither yields an id.
  expect(await chat.stopProfileChat('key')).toBe(sessionId);
  expect(requests).toEqual([{ idempotency_key: 'key' }]);
});

test('stops waiting for a busy service when the session of the user ends', async () => {
  parts = [refuse(503), answer];
  // The session ends inside `delayAfter`, before the wait begins. The watchdog then aborts the
  // turn, and the prepared answer is never requested.
  const turn = chat.chatWithProfileStream({ input, onRetry: () => resetSession() });
  await expect(turn).rejects.toThrow('Session changed');
  expect(requests).toHaveLength(1);
});
