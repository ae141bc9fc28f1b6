/*
 * Tests conversations with the assistant from outside, through the HTTP routes, the event stream
 * and the device socket of one service that runs for all tests. Most tests ask something, read the
 * events of the answer and then check what the service has stored. The tests share one set of data
 * and depend on their order: some use to-dos that earlier tests left behind, and the last one
 * deletes a sample moment that several others attach. Tests that hold back an answer have to
 * release it or restart the service before the next question.
 */
import { timestampMs } from '@bufbuild/protobuf/wkt';
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import {
  DeviceClientFrameSchema,
  DeviceServerFrameSchema,
} from '#schema/vorlane/project/v1/device_channel_pb.ts';
import { DeviceTool } from '#schema/vorlane/project/v1/device_tool_pb.ts';
import { markdownPlainText } from '#ui/markdown/markdownPlainText.ts';
import en from '../../locales/en.json' with { type: 'json' };
import fr from '../../locales/fr.json' with { type: 'json' };
import { TestClient } from '../testClient.ts';

const client = new TestClient();
const { ask } = client;

beforeAll(() => client.start());
afterAll(() => client.stop());

/**
 * Only the fields that the tests read are declared. Other kinds of events, such as failures and
 * artifacts, are matched loosely or cast where they occur.
 */
interface Event {
  sessionId: string;
  sequence: number;
  delta?: { text: string };
  proposal?: { proposalId: string; tool: string; arguments: Record<string, unknown> };
  completed?: {
    answer: string;
    toolCalls?: { status: string }[];
    artifacts?: { artifactId: string }[];
    proposals?: { status: string }[];
  };
}

interface Todo {
  todoId: string;
  etag: string;
  content: { title: string };
}

/**
 * Resolves only when the stream has ended, because the client returns the whole response as one
 * string. Each line that starts with "data: " holds one event as JSON. A response without such
 * lines gives an empty list, which is how the tests recognise a request that had no effect.
 */
async function follow(path: string, body: object): Promise<Event[]> {
  const response = await client.follow(path, body);
  return [...response.matchAll(/^data: (.*)$/gm)].map(([, json]) => JSON.parse(json!) as Event);
}

/**
 * An empty text together with the key of an earlier question asks for the stored answer.
 */
const chat = (text: string, more: object = {}) =>
  follow('/profile/chat:stream', { content: [{ inputText: text }], ...more });

/**
 * Events without a piece of text count as empty, so the result is exactly what a user has seen of
 * the answer.
 */
const wordsOf = (events: Event[]) => events.map(({ delta }) => delta?.text ?? '').join('');

/** Sends a request, and returns the assistant's proposal with functions to approve or discard it. */
async function propose(text: string, more: object = {}) {
  // The text doubles as the idempotency key, so that repeat can ask for the same turn without the
  // text. Proposing the same text twice would therefore return the first answer instead of a new
  // proposal.
  const turn = { idempotency: { key: text }, ...more };
  const events = await chat(text, turn);
  // If the assistant proposes nothing, this line throws and the test ends here.
  const { sessionId, proposal } = events.find((event) => event.proposal)!;
  return {
    events,
    proposal: proposal!,
    repeat: () => chat('', turn),
    // The extra fields come first, so they can add a key or other arguments but can't change the
    // thread or the decision.
    resolve: (decision: 'APPROVE' | 'DISCARD', more: object = {}) =>
      follow(`/profile/chat/proposals/${proposal!.proposalId}:resolve`, {
        ...more,
        sessionId,
        decision: `PROFILE_CHAT_TOOL_PROPOSAL_DECISION_${decision}`,
      }),
    // Reads the first proposal of the thread, which is the right one as long as the request has
    // started a new thread.
    async status() {
      const { body } = await ask(`GET /profile/chat/sessions/${sessionId}/proposals`);
      return (body.proposals as { status: string }[])[0]!.status;
    },
  };
}

async function titles(path: 'todos' | 'schedules') {
  const { body } = await ask(`GET /${path}`);
  // The list of appointments is called "events" in the response. Protobuf's JSON may leave out an
  // empty list, hence the fallback.
  const found = (body[path === 'todos' ? 'todos' : 'events'] ?? []) as {
    content: { title: string };
  }[];
  return found.map(({ content }) => content.title);
}

test('returns the stored answer to a repeated question, even after a restart', async () => {
  const turn = { idempotency: { key: 'tides' } };
  const first = await chat('When are the tides highest?', turn);
  const { sessionId, completed } = first.at(-1)!;
  // The numbers of the events start at 1 and have no gaps, so a client can say which event it
  // received last.
  expect(first.map(({ sequence }) => sequence)).toEqual(first.map((_, index) => index + 1));
  expect(wordsOf(first)).toBe(completed!.answer);
  // The stored answer comes as a single event, numbered one higher than the last event that the
  // client has seen: 3 + 1 = 4. Without that number, as after the restart below, it is 1.
  expect(await chat('', { ...turn, afterSequence: 3 })).toEqual([
    { sessionId, sequence: 4, completed },
  ]);

  await client.restart();
  expect(await chat('', turn)).toEqual([{ sessionId, sequence: 1, completed }]);
  const { body } = await ask(`GET /profile/chat/sessions/${sessionId}/messages`);
  // The question was sent three times, but the thread holds just one question and one answer.
  expect(body.messages).toHaveLength(2);
});

test('stores a question with the names of its attachments, and quotes all its lines in a note', async () => {
  const inputText = 'What changes?\n\nLook at __init__';
  const [first] = await follow('/profile/chat:stream', {
    content: [{ inputText }, { momentReference: { momentId: 5 } }],
  });
  const { body } = await ask(`GET /profile/chat/sessions/${first!.sessionId}/messages`);
  const [question] = body.messages as { content: string }[];
  // The stored question ends with a line that names the attached moment. The note must not contain
  // that line.
  expect(question!.content).toBe(`${inputText}\n[记录: Why reservations get abandoned]`);
  const kept = await ask(`POST /profile/chat/sessions/${first!.sessionId}:create-moment`, {});
  const { id } = kept.body.moment as { id: string };
  const note = (await ask(`GET /moments/${id}`)).body.detail;
  const [{ text }] = (note as { sources: [{ text: string }] }).sources;
  // Splitting at empty lines yields the whole question, although it contains an empty line itself.
  // In the quote that line starts with ">", so it doesn't end the block.
  const [quoted] = text.split('\n\n');
  expect(quoted).toMatch(/^> What changes\?\s+> *\s+> Look/);
  // Without escaping, Markdown would take the underscores around "init" for emphasis, and they
  // would be missing from the plain text.
  expect(markdownPlainText(quoted!)).toBe('What changes? Look at __init__');
  // Later tests search the same conversations, so the note must not stay among them.
  await ask(`DELETE /moments/${id}`);
});

test('saves a thread as a note with the newest text of its artifacts', async () => {
  const events = await chat('Write a document about the tides');
  const [document] = events.at(-1)!.completed!.artifacts!;
  // The edit happens after the answer was stored, so the message itself still refers to the
  // artifact as it was first written.
  const change = { baseRevision: '1', source: 'Corrected.' };
  await ask(`PATCH /profile/chat/artifacts/${document!.artifactId}`, change);
  const kept = await ask(`POST /profile/chat/sessions/${events[0]!.sessionId}:create-moment`, {});
  const { id } = kept.body.moment as { id: string };
  // The text must end with the correction, because the artifact of a message follows the message
  // in the note.
  expect((await ask(`GET /moments/${id}`)).body.detail).toMatchObject({
    sources: [{ text: expect.stringMatching(/Corrected\.$/) as string }],
  });
  await ask(`DELETE /moments/${id}`);
});

test('keeps a failed question only once when the user repeats it', async () => {
  const question = 'Send to the group: the lathe arrives on Friday';
  // Feishu isn't connected in this test, so the request fails and the question stays without an
  // answer.
  const [failed] = await chat(question);
  expect(failed).toMatchObject({ failed: { error: { code: 'CONNECTOR_NOT_CONNECTED' } } });
  const { sessionId } = failed!;
  await chat(question, { sessionId });
  const { body } = await ask(`GET /profile/chat/sessions/${sessionId}/messages`);
  // An array in toMatchObject has to match in length too, so this also proves that the question
  // isn't there twice.
  expect(body.messages).toMatchObject([{ content: question }]);
});

// The first case names the file only in a line of the text, in the form in which stored questions
// list their attachments. The second attaches it as a part of its own.
test.each([
  [{ inputText: 'What about the lathe?\n[文件: Lathe (document_id: 1)]' }],
  [{ inputText: 'What about the lathe?' }, { inputFile: { assetId: 1 } }],
])(
  'doesn’t search conversations if the question is about an attached file: %j',
  async (...content) => {
    const events = await follow('/profile/chat:stream', { content });
    expect(wordsOf(events)).toBe('Nothing on this machine looks into pictures and files.');
  },
);

test('quotes a running meeting from the attached transcript', async () => {
  // The first segment has no speaker and doesn't mention the van. The file also starts with a line
  // that isn't JSON, so the transcript has to be found inside the text.
  const segments = [{ text: 'The lathe stays.' }, { speaker: 'Mara', text: 'The van is late.' }];
  const snapshot = JSON.stringify({ source: 'live_meeting_transcript', segments });
  const assetId = await client.store(Buffer.from(`Quoted data:\n${snapshot}`), {
    source_type: 'file',
  });
  const content = [{ inputText: 'Where is the van?' }, { inputFile: { assetId } }];
  const said = wordsOf(await follow('/profile/chat:stream', { content }));
  // The end of the pattern allows for one quote only, so the sentence about the lathe must not
  // appear.
  expect(said).toMatch(/:\n\n- \*\*Mara\*\*: “The van is late.”$/);
});

/**
 * Asks a question, and returns its thread once the first word of the answer was sent. The other words are held back.
 */
async function beginAnswer(question: string) {
  // Has to come before the question, or the answer might be complete before anything holds it
  // back.
  await ask('POST /__local/hold-processing', {});
  // Some tests restart the service while this request is still open. Without the catch, the broken
  // connection would surface as an unhandled rejection.
  const answer = chat(question, { idempotency: { key: question } }).catch(() => []);
  // A count of 2 shows that the answer is already stored next to the question, although its words
  // are still being sent.
  const begun = expect.objectContaining({ title: question, messageCount: 2 }) as object;
  const threads = async () => (await ask('GET /profile/chat/sessions')).body.sessions;
  await expect.poll(threads).toContainEqual(begun);
  // The list starts with the thread that changed last, which is the one just begun.
  const [{ sessionId }] = (await threads()) as [{ sessionId: string }];
  return { answer, sessionId };
}

test('stores the whole answer even if a restart interrupts it', async () => {
  const question = 'Who carries the lathe?';
  const { answer, sessionId } = await beginAnswer(question);
  await client.restart();
  // Waits until the broken request has ended, so that it can't overlap with the next one.
  await answer;
  // The empty text shows that the answer comes from storage, found by its key alone. It arrives as
  // one completed event.
  const [{ completed }] = (await chat('', { idempotency: { key: question } })) as [Event];
  expect(completed!.answer).toContain('“');
  const { body } = await ask(`GET /profile/chat/sessions/${sessionId}/messages`);
  expect(body.messages).toMatchObject([{ content: question }, { content: completed!.answer }]);
});

test('continues a stopped answer where it ended, and after a restart from the beginning', async () => {
  const question = 'How high are the tides?';
  const { answer, sessionId } = await beginAnswer(question);
  await ask('POST /profile/chat:stop', { idempotency_key: question });
  // Stopping ends the stream, so the answer resolves with just the words sent so far.
  const stopped = await answer;
  // Without the release, the words of the following answers would be held back as well.
  await ask('POST /__local/release', {});
  const { body } = await ask(`GET /profile/chat/sessions/${sessionId}/messages`);
  const status = 'PROFILE_CHAT_MESSAGE_STATUS_STOPPED';
  // The stored answer is cut to exactly the words that were sent, and is marked as stopped.
  expect((body.messages as object[])[1]).toMatchObject({ content: wordsOf(stopped), status });

  // The Japanese text asks to continue, so the request is understood in more languages than
  // English.
  const rest = await chat('続けてください', { sessionId });
  expect(rest.at(-1)!.completed!.answer).toBe(wordsOf(rest));
  // Asks the same question in a new thread to get the full answer. The stopped part and the rest
  // must join to it without a gap or a repeated word.
  const whole = wordsOf(await chat(question));
  expect(wordsOf(stopped) + wordsOf(rest)).toBe(whole);
  await client.restart();
  // The rest of a stopped answer doesn't survive the restart, so the assistant gives the full
  // answer again.
  expect(wordsOf(await chat('Continue', { sessionId }))).toBe(whole);
});

test('doesn’t restore a thread that is deleted during an answer', async () => {
  const question = 'When are the tides lowest?';
  const { answer, sessionId } = await beginAnswer(question);
  // The words are still held back, so the thread disappears while the answer is under way. When it
  // goes on, there is no thread left to store it in.
  await ask(`DELETE /profile/chat/sessions/${sessionId}`);
  await ask('POST /__local/release', {});
  expect((await answer).at(-1)).toMatchObject({
    failed: { error: { code: 'CHAT_SESSION_NOT_FOUND' } },
  });
  const again = { idempotency: { key: question } };
  // Only the key is sent, without a question, and the earlier failure must come back. The raw
  // response is searched here instead of parsed events.
  expect(await client.follow('/profile/chat:stream', again)).toContain('CHAT_SESSION_NOT_FOUND');
  expect((await ask('GET /profile/chat/sessions')).body.sessions).not.toContainEqual(
    expect.objectContaining({ sessionId }),
  );
});

test('runs an approved proposal once, and a discarded proposal never', async () => {
  const reminder = await propose('Remind me to call Agnes tomorrow');
  expect(reminder.proposal).toMatchObject({
    tool: 'create_user_todo',
    arguments: { content: { title: 'Call Agnes' } },
  });
  // A proposal alone must not change anything.
  expect(await titles('todos')).not.toContain('Call Agnes');
  await reminder.resolve('APPROVE');
  expect(await titles('todos')).toContain('Call Agnes');
  // The second approval gives no events, and the next line makes sure that it hasn't created a
  // second to-do either. A later test changes this to-do, so it has to remain.
  expect(await reminder.resolve('APPROVE')).toEqual([]);
  expect((await titles('todos')).filter((title) => title === 'Call Agnes')).toHaveLength(1);
  // Asking for the stored answer after a restart must not turn the executed proposal back into an
  // open one.
  await client.restart();
  await reminder.repeat();
  expect(await reminder.status()).toBe('PROFILE_CHAT_TOOL_PROPOSAL_STATUS_EXECUTED');

  const appointment = await propose('Make an appointment with the electrician at 14:30');
  await appointment.resolve('DISCARD');
  expect(await appointment.status()).toBe('PROFILE_CHAT_TOOL_PROPOSAL_STATUS_DISCARDED');
  // Joins the titles to one string, so that the word is found in any of them.
  expect(String(await titles('schedules'))).not.toMatch(/electrician/);
});

test('deletes nothing but a to-do, whatever id an approval contains', async () => {
  await ask('POST /todos', { content: { title: 'Oil the winch' } });
  const { resolve } = await propose('Delete the to-do about the winch');
  // Put into the path unencoded, this id would lead from the to-dos to moment 5, and its end would
  // turn the rest of the address into a query value. Encoded, it is merely the id of a to-do that
  // doesn't exist, and the tool fails.
  const chosen = { todo_id: '../moments/5?_=', expected_etag: '1' };
  const events = await resolve('APPROVE', { arguments: chosen });
  expect(events.at(-1)!.completed!.toolCalls![0]!.status).toContain('FAILED');
  expect(await ask('GET /moments/5')).toMatchObject({ status: 200 });
});

test.each([
  ['Remind me to ring Bo', 'Ring Bo'],
  ['Please remember to ring Al', 'Ring Al'],
  ['Plan a call with Cy', 'Call with Cy'],
])('creates an appointment with a reminder for “%s” with an hour', async (asked, title) => {
  // The hour makes the difference: with it, even "Remind me" leads to an appointment and not to a
  // to-do.
  const { proposal, resolve } = await propose(`${asked} on Friday at 10:30`);
  await resolve('APPROVE');
  const { events } = (await ask('GET /schedules')).body as {
    events: { content: { title: string; startAt: string }; reminders: object[] }[];
  };
  const event = events.find(({ content }) => content.title === title)!;
  expect(proposal.arguments).toMatchObject({
    reminders: [{ remind_at: expect.stringContaining('T10:30') as string }],
  });
  // The reminder is due at the very start of the appointment, without any lead time.
  expect(event.reminders).toMatchObject([{ remindAt: event.content.startAt }]);
});

test('deletes a rejected routine, unless the user has changed it', async () => {
  const routines = async () =>
    ((await ask('GET /assistant/routines')).body.routines ?? []) as object[];
  // Other routines may exist already, so the test compares numbers instead of expecting an empty
  // list.
  const { length } = await routines();
  // This is 8:30 every Monday in cron notation. It is both what the first request must result in
  // and what the second routine is changed to.
  const trigger = { schedule: { cron: '30 8 * * 1', timeZone: 'UTC' } };
  const unwanted = await propose('Every Monday at 8:30 summarise the week', { timeZone: 'UTC' });
  // The routine is there before the user has decided anything, which is why a rejection has to
  // delete it.
  expect(await routines()).toContainEqual(expect.objectContaining(trigger));
  await unwanted.resolve('DISCARD');
  expect(await routines()).toHaveLength(length);
  const changed = await propose('Every Friday collect what is open');
  const id = String(changed.proposal.arguments.routine_id);
  // From here on the routine is the user's own work. Rejecting the proposal must leave it in
  // place, hence one more than at the start.
  await ask(`PUT /assistant/routines/${id}`, { routine: { name: 'Mine', ...trigger } });
  await changed.resolve('DISCARD');
  expect(await routines()).toHaveLength(length + 1);
});

// The cases without a fact contain "remember" too: in a question, in a negated sentence, and in a
// letter that the user has pasted below the question.
test.each([
  ['Remember that I live in Ulm.', true],
  ['Do you remember who carries the lathe?', false],
  ['Don’t remember that I live in Bonn', false],
  ['What does she want?\n\nDear Sam,\nRemember the budget is confidential.', false],
])('remembers “%s” as a fact: %s', async (text, isFact) => {
  const entries = async () => ((await ask('GET /assistant/memory')).body.entries ?? []) as object[];
  const { length } = await entries();
  await chat(text);
  // The number of entries grows by 1 for a fact and by 0 otherwise.
  expect(await entries()).toHaveLength(length + Number(isFact));
});

test('answers a question with many blanks quickly', async () => {
  // A search pattern that starts anew at each blank would need about 200,000² / 2, or 20 billion,
  // steps for this text and exceed the time limit of the test.
  const events = await chat(`Where is the heron${' '.repeat(200_000)}?`);
  expect(events.at(-1)).toHaveProperty('completed');
}, 20_000);

test('proposes to complete a to-do with its due time in the user’s time zone', async () => {
  // India is 5:30 ahead of UTC, so 18:29 UTC is 23:59 there on the same day. The proposal must
  // state the local time with its offset.
  await ask('POST /todos', { content: { title: 'Feed the fish', dueAt: '2027-01-01T18:29:00Z' } });
  const { proposal } = await propose('Complete the to-do about the fish', {
    timeZone: 'Asia/Kolkata',
  });
  expect(proposal.arguments).toMatchObject({ content: { dueAt: '2027-01-01T23:59:00+05:30' } });
});

test('keeps the user’s time zone if the client sends an unknown one, or that of an older recording', async () => {
  // This question teaches the service the user's time zone. Neither the old recording from Lima
  // nor the unknown zone below may replace it.
  await chat('Hello', { timeZone: 'Asia/Tokyo' });
  await ask('POST /moments', {
    type: 'MOMENT_TYPE_CONVERSATION',
    occurredAt: '2001-02-03T12:00:00Z',
    timeZone: 'America/Lima',
  });
  const { proposal } = await propose('Remind me to water the moss tomorrow', {
    timeZone: 'Moon/Tranquility',
  });
  // A to-do for a day without an hour is due at 23:59, here in Tokyo's time with an offset of nine
  // hours.
  expect(proposal.arguments).toMatchObject({
    content: { due_at: expect.stringMatching(/T23:59:00\+09:00$/) as string },
  });
});

test('proposes a to-do for an appointment without a date', async () => {
  const { proposal } = await propose('Make an appointment with the painter');
  expect(proposal).toMatchObject({
    tool: 'create_user_todo',
    arguments: { content: { title: 'Appointment with the painter' } },
  });
});

test.each([
  ['Remember to buy milk tomorrow', 'create_user_todo'],
  ['Remind me when I’m home to feed the cat', 'create_user_todo'],
  ['Todo: feed the cat', 'create_user_todo'],
  ['Hi, can you remind me to feed the cat, please?', 'create_user_todo'],
  [
    "The last action didn't finish. Please run it again: Create to-do: Feed the cat",
    'create_user_todo',
  ],
  ['Remind me what Tomek said about the lathe', undefined],
  ['Who carries the lathe? Remind me to ask Bo.', undefined],
  ['Did Ann send it to the group?', undefined],
  ['Every day’s order is 40 loaves', undefined],
  ['New todo: buy milk', 'create_user_todo'],
  ['One more todo: buy milk', 'create_user_todo'],
  ['Resúmelo todo: decisiones y fechas', undefined],
  ['El método: tres pasos', undefined],
])('for “%s” proposes the action %s', async (text, tool) => {
  const events = await chat(text);
  // Also checks that the answer ends properly when nothing is proposed.
  expect(events.at(-1)).toHaveProperty('completed');
  expect(events.find((event) => event.proposal)?.proposal?.tool).toBe(tool);
});

test('fails to run a proposal if its to-do has changed since, and keeps the change', async () => {
  const completion = await propose('Complete the to-do about Agnes');
  const { todos } = (await ask('GET /todos')).body as { todos: Todo[] };
  // Uses the to-do that the test of approved proposals has left behind.
  const { todoId, etag } = todos.find(({ content }) => content.title === 'Call Agnes')!;
  // The change gives the to-do a new etag, while the proposal still refers to the old one. Running
  // it would overwrite the new title.
  await ask(`PUT /todos/${todoId}`, { content: { title: 'Visit Agnes' }, expectedEtag: etag });
  const events = await completion.resolve('APPROVE');
  expect(events.at(-1)!.completed!.toolCalls![0]!.status).toContain('FAILED');
  expect(wordsOf(events)).toBe('That did not work: it was changed meanwhile.');
  expect(await completion.status()).toContain('FAILED');
  expect(await titles('todos')).toContain('Visit Agnes');
});

test('runs an approved script once with its full time limit, and marks it as failed after an error or a restart', async () => {
  const projectId = 'sample-tool-library';
  const computer = { deviceId: 'sams', deviceName: 'Workshop' };
  // Running scripts has to be switched on for the project, and the computer registered with it,
  // before it can connect as one of the project's devices.
  await ask(`PATCH /projects/${projectId}`, { execEnabled: true });
  await ask(`POST /projects/${projectId}/devices`, computer);
  // The test plays the part of the user's computer: it receives calls over the socket and sends
  // back results.
  const { messages, send } = await client.connect(
    '/ws/devices',
    'vorlane.v1.devices',
    DeviceClientFrameSchema,
    DeviceServerFrameSchema,
  );
  const supportedTools = [DeviceTool.LOCAL_RUN_SCRIPT];
  const value = { ...computer, boundProjectIds: [projectId], supportedTools };
  send({ frame: { case: 'hello', value } });
  // Waits for the service's response to the greeting, so that the computer is known before the
  // first script is proposed.
  await expect.poll(() => messages.length).toBeGreaterThan(0);

  // Collects the calls anew each time, so that polling sees those that have arrived in the
  // meantime.
  const calls = () =>
    messages.flatMap(({ frame }) => (frame.case === 'toolCall' ? [frame.value] : []));
  const broken = await propose('Run the script broken.py', { projectId });
  // The approval isn't awaited yet, because its stream ends only after the computer has sent the
  // result.
  const ending = broken.resolve('APPROVE');
  await expect.poll(calls).toHaveLength(1);
  const { callId } = calls()[0]!;
  const error = { case: 'runScript', value: { exitCode: 1, stderr: 'No tides' } } as const;
  send({ frame: { case: 'toolResult', value: { callId, outcome: error } } });
  // The flag "s" lets the dot match line breaks, since the error output may stand on a later line
  // than the message.
  expect((await ending).at(-1)!.completed!.answer).toMatch(/failed.*No tides/s);
  expect(await broken.status()).toContain('FAILED');

  const { resolve, status } = await propose('Run the script tides.py', { projectId });
  // Taken before the approval, so that the full 120 seconds of the script must lie between this
  // moment and the deadline.
  const approvedAt = Date.now();
  const decision = { idempotency: { key: 'script' } };
  const cut = resolve('APPROVE', decision).catch(() => []);
  await expect.poll(calls).toHaveLength(2);
  expect(timestampMs(calls()[1]!.deadline!) - approvedAt).toBeGreaterThanOrEqual(120_000);
  expect(await status()).toContain('EXECUTING');
  // A second approval while the script is running gives no events and, as the next line shows,
  // sends no further call to the computer.
  expect(await resolve('APPROVE')).toEqual([]);
  expect(calls()).toHaveLength(2);

  await client.restart();
  await cut;
  // After the restart nobody can tell how the script ended. The proposal counts as failed and
  // isn't run again, because the script may already have had an effect.
  expect(await status()).toContain('FAILED');
  // The key of the interrupted approval leads to its stored outcome.
  const [{ completed }] = (await resolve('APPROVE', decision)) as [Event];
  expect(completed!.proposals![0]!.status).toContain('FAILED');
});

test('doesn’t propose to delete a to-do if none matches', async () => {
  // Makes sure that there is a to-do that could be chosen by mistake. It shares only the word
  // "the" with the request.
  expect(await titles('todos')).toContain('Photograph the tools that nobody borrows');
  const events = await chat('Delete the to-do about the lathe');
  expect(events.filter(({ proposal }) => proposal)).toEqual([]);
});

test('keeps all versions of an artifact, and refuses to edit an old version', async () => {
  const events = await chat('Write a document about the tides');
  const written = events.find((event) => 'artifact' in event) as unknown as {
    artifact: { artifactId: string };
  };
  const address = `/profile/chat/artifacts/${written.artifact.artifactId}`;
  // Both edits start from revision 1. The first creates revision 2, so the second is based on an
  // old version and must be refused.
  const edit = (source: string) => ask(`PATCH ${address}`, { base_revision: '1', source });
  expect((await edit('Mine')).status).toBe(200);
  expect((await edit('Late')).body).toMatchObject({ commonCode: 'COMMON_ERROR_CODE_CONFLICT' });
  // Restoring doesn't go back but adds the old text as revision 3. It has to name the current
  // revision, 2, just like an edit.
  await ask(`POST ${address}/versions/1:restore`, { baseRevision: '2' });
  expect((await ask(`GET ${address}`)).body).toMatchObject({ artifact: { revision: '3' } });
  expect((await ask(`GET ${address}?revision=2`)).body).toMatchObject({ source: 'Mine' });
  expect((await ask(`GET ${address}/versions`)).body.versions).toHaveLength(3);
});

test('answers questions in a project from the project’s conversations', async () => {
  const projectId = 'sample-tool-library';
  const { body } = await ask('GET /moments?query=electrician');
  const [{ id }] = body.moments as [{ id: string }];
  // The project answers only from conversations that are linked to it, so one has to be linked
  // first.
  await ask(`POST /projects/${projectId}/moments:link`, { momentIds: [id] });
  const answer = async (question: string) =>
    (await chat(question, { projectId })).at(-1)!.completed!.answer;
  expect(await answer('What does the electrician do?')).toContain('[1]');
  // The user's own conversations do tell about the tides, as earlier tests show, but none of them
  // belongs to this project.
  expect(await answer('When are the tides highest?')).toContain('none of the conversations');
});

test('uses the meeting that was last attached in the thread, or else the latest of the user or project', async () => {
  const texts = en.assistant;
  // Uses the very text that the client offers as a button, so a change of the wording that the
  // assistant no longer understands makes the test fail.
  const { followUpPrompt: inputText } = texts.quickStart;
  const write = (more: object, ...named: object[]) =>
    follow('/profile/chat:stream', { content: [{ inputText }, ...named], ...more });
  const [first] = await write({}, { momentReference: { momentId: 2 } });
  const { sessionId } = first!;
  // Nothing is attached this time. The meeting comes from the previous question in the same
  // thread.
  expect(wordsOf(await write({ sessionId }))).toContain('Moving the workshop to Mill Lane');
  // This question is about the attached file and not about the meeting.
  const attached = await write({ sessionId }, { inputFile: { assetId: 1 } });
  expect(wordsOf(attached)).toBe('No meeting has a summary yet.');
  // A new thread has no attached meeting, so the user's latest one is used.
  expect(wordsOf(await write({}))).toContain('Why reservations get abandoned');
  const projectId = 'sample-mill-lane';
  // The project has no meeting yet, and the user's other meetings must not stand in for it.
  expect(wordsOf(await write({ projectId }))).toBe('No meeting has a summary yet.');
  await ask(`POST /projects/${projectId}/moments:link`, { momentIds: [3] });
  expect(wordsOf(await write({ projectId }))).toContain('how tides work');
  // Restores the sample project to its state before the test.
  await ask(`POST /projects/${projectId}/moments:unlink`, { momentIds: [3] });
});

test('quotes the person in question, and not what others say to them', async () => {
  const said = wordsOf(await chat('Will Chloe ring or call them this week?'));
  // The quoted sentence doesn't contain the name Chloe, so it can only be found through its
  // speaker.
  expect(said).toContain('“I will call all six by Wednesday.”');
});

test('carries out the tasks that the client suggests in French', async () => {
  const texts = fr.assistant;
  const { weeklyPrompt, todosPrompt, agendaPrompt, slidesPrompt } = texts.quickStart;
  // The language belongs to the shared client and is set back at the end, so that later tests get
  // English answers.
  client.language = 'fr';
  const report = (await chat(weeklyPrompt)).find((event) => 'artifact' in event);
  expect(report).toMatchObject({ artifact: { title: 'Bilan de la semaine' } });
  const collected = (await chat(todosPrompt)).filter(({ proposal }) => proposal);
  expect(collected.map(({ proposal }) => proposal!.tool)).toContain('create_user_todo');
  expect(wordsOf(await chat(agendaPrompt))).toContain('**À faire**');
  // This prompt isn't one of the quick starts but is offered as a next step after an answer.
  expect(wordsOf(await chat(texts.nextStep.prepPrompt))).toContain('**En suspens**');
  const slides = (await chat(slidesPrompt)).at(-1)!.completed!.artifacts![0]!;
  const { source } = (await ask(`GET /profile/chat/artifacts/${slides.artifactId}`)).body;
  expect(source).toContain('### Participants');
  client.language = 'en';
});

test('answers in the user’s language, even if the request is in English', async () => {
  client.language = 'fr';
  // Sets the language back even if an expectation fails, which would otherwise make the following
  // tests fail as well.
  onTestFinished(() => void (client.language = 'en'));
  const reminder = await propose('Remind me to oil the plane');
  expect(wordsOf(reminder.events)).toBe(
    'Voici ce que je ferais. Rien ne change sans votre accord.',
  );
  expect(wordsOf(await reminder.resolve('APPROVE'))).toBe('C’est fait.');
  expect(wordsOf(await chat('Save this as a note'))).toMatch(/^Écrivez aussi/);
  expect(wordsOf(await chat('Remember that I live by the sea'))).toMatch(/^C’est noté/);
  const deletion = await propose('Delete the to-do about the plane');
  // Removes the to-do behind the assistant's back, so that the approved deletion finds nothing to
  // delete.
  await ask(`DELETE /todos/${String(deletion.proposal.arguments.todo_id)}?expected_etag=1`);
  expect(wordsOf(await deletion.resolve('APPROVE'))).toBe(
    'Cela n’a pas fonctionné : cet élément n’existe plus.',
  );
});

test('proposes a meeting’s open tasks until they are to-dos, and ignores cancelled appointments', async () => {
  const texts = en.assistant;
  const { todosPrompt, prepPrompt } = texts.quickStart;
  // Collects the content of the proposed to-dos in their order. Events without a proposal
  // contribute nothing.
  const offered = async () =>
    (await chat(todosPrompt)).flatMap(
      ({ proposal }) => (proposal?.arguments as Todo | undefined)?.content ?? [],
    );
  const [first, ...others] = await offered();
  expect(first!.title).toMatch(/^(Idris|Mara|Chloe): /);
  await ask('POST /todos', { content: first });
  // Once the first task is a to-do, the remaining ones must be offered unchanged and in the same
  // order.
  expect(await offered()).toEqual(others);

  // One hour ahead, so that the appointment is still to come when the assistant prepares for it.
  const startAt = new Date(Date.now() + 3_600_000).toISOString();
  await ask('POST /schedules', { content: { title: 'Tides', startAt } });
  const { events } = (await ask('GET /schedules')).body as {
    events: { scheduleId: string; etag: string; content: object }[];
  };
  expect(wordsOf(await chat(prepPrompt))).toContain('**Still open**');
  const status = 'SCHEDULE_EVENT_STATUS_CANCELLED';
  // Cancels all appointments, including those from earlier tests, as any that remained could count
  // as the next one.
  for (const { scheduleId, etag: expectedEtag, content } of events)
    await ask(`PUT /schedules/${scheduleId}`, { content, status, expectedEtag });
  expect(wordsOf(await chat(prepPrompt))).toBe('No appointment is planned.');
});

test('proposes a task with its due date, also if the user has promised the same in an earlier meeting', async () => {
  const texts = en.assistant;
  // Records a new meeting with the same promise and returns a function that asks for its
  // proposals. The expectation inside makes each call a test of its own.
  async function promise() {
    const sources = [{ type: 'SOURCE_TYPE_TEXT', text: 'I will grease the capstan.' }];
    const { moment } = (await ask('POST /moments', { sources })).body as { moment: { id: string } };
    await ask(`POST /moments/${moment.id}/processing-jobs`, {});
    const content = [
      { inputText: texts.quickStart.todosPrompt },
      { momentReference: { momentId: moment.id } },
    ];
    const offered = async () =>
      (await follow('/profile/chat:stream', { content, timeZone: 'UTC' })).flatMap(
        ({ proposal }) =>
          (proposal?.arguments as { content: SourcedTodo } | undefined)?.content ?? [],
      );
    // Processing the meeting takes a while, so the question is repeated until the task appears.
    await expect.poll(offered).toHaveLength(1);
    return offered;
  }
  interface SourcedTodo {
    title: string;
    source_task: Record<'documentId' | 'templateId' | 'taskId', string>;
  }
  const first = await promise();
  const [{ source_task: task }] = (await first()) as [SourcedTodo];
  const document = `/summary/documents/${task.documentId}`;
  const { status } = await ask(
    `PATCH ${document}/templates/${task.templateId}/tasks/${task.taskId}`,
    {
      patch: { dueAt: '2027-03-05T10:00:00Z' },
      updateMask: 'dueAt',
      expectedDocumentRevision: (await ask(`GET ${document}`)).body.etag,
    },
  );
  expect(status).toBe(200);
  const [content] = await first();
  // The question is asked with the time zone UTC, so the due time is the same but is written with
  // an offset instead of "Z".
  expect(content).toMatchObject({ due_at: '2027-03-05T10:00:00+00:00' });
  await ask('POST /todos', { content });
  expect(await first()).toEqual([]);
  // The first promise is a to-do by now. The same words in a second meeting are a new task and
  // must still be proposed.
  await promise();
});

test('no longer proposes a task whose suggestion was accepted, but lists it in the follow-up until it is done', async () => {
  const texts = en.assistant;
  const about = (inputText: string) =>
    follow('/profile/chat:stream', {
      content: [{ inputText }, { momentReference: { momentId: 5 } }],
    });
  const { todosPrompt, followUpPrompt } = texts.quickStart;
  const task = /six hire shops/;
  const isProposed = async () => task.test(JSON.stringify(await about(todosPrompt)));
  expect(await isProposed()).toBe(true);

  const { segments } = (await ask('GET /moments/5/transcript')).body.transcript as {
    segments: { text: string; speaker: object }[];
  };
  const { speaker } = segments.find(({ text }) => text.includes('I will call all six'))!;
  // Declares the speaker of the sentence to be the user, because the test needs this task as a
  // suggestion for the user's own to-dos.
  const self = { ...speaker, subject: 'SPEAKER_SUBJECT_SELF' };
  await ask('PATCH /summary/runs/run-5/speaker-map', { speakers: [self] });
  const suggested = async () =>
    (
      (await ask('GET /suggestions?momentId=5&kind=SUGGESTION_KIND_USER_TODO')).body.suggestions as
        | { suggestionId: string; etag: string }[]
        | undefined
    )?.find((each) => JSON.stringify(each).includes('Call all six'));
  const { suggestionId, etag } = (await suggested())!;
  const { body } = await ask('POST /suggestions:accept', {
    items: [{ suggestionId, expectedEtag: etag }],
  });
  // The accepted suggestion is a to-do now, so proposing the task again would create it twice. The
  // follow-up still lists it, since it isn't done.
  expect(await isProposed()).toBe(false);
  expect(wordsOf(await about(followUpPrompt))).toMatch(task);

  const [{ todo }] = body.accepted as [{ todo: Todo }];
  // The new title has nothing in common with the task. The follow-up must therefore recognise the
  // to-do by its link to the task and not by its words.
  await ask(`PUT /todos/${todo.todoId}`, {
    content: { title: 'Ring them' },
    status: 'USER_TODO_STATUS_COMPLETED',
    expectedEtag: todo.etag,
  });
  expect(wordsOf(await about(followUpPrompt))).not.toMatch(task);
});

test('takes a thread out of the archive when the user writes in it, and deletes it with its project', async () => {
  const threads = async () =>
    ((await ask('GET /profile/chat/sessions')).body.sessions as { sessionId: string }[]).map(
      ({ sessionId }) => sessionId,
    );
  const created = await ask('POST /projects', { name: 'Harbour' });
  const { projectId } = created.body as { projectId: string };
  const [{ sessionId } = { sessionId: '' }] = await chat('When is low water?', { projectId });
  await ask(`POST /profile/chat/sessions/${sessionId}:set-archived`, { archived: true });
  expect(await threads()).not.toContain(sessionId);
  // Writing in the thread is enough to bring it back. No request to unarchive it is sent.
  await chat('And high water?', { sessionId, projectId });
  expect(await threads()).toContain(sessionId);

  await ask(`DELETE /projects/${projectId}`);
  expect(await threads()).not.toContain(sessionId);
  const question = { sessionId, content: [{ inputText: 'And now?' }] };
  // The thread is gone for good, so the response must tell the client not to try again.
  expect(await ask('POST /profile/chat:stream', question)).toMatchObject({
    status: 404,
    body: { retry: { retryable: false } },
  });
});

test('suggests questions about the sample conversations only to users who have them', async () => {
  const { accessToken: newcomer } = await client.signIn('new@example.com');
  // Without a token, the request is sent as the usual test user, who has the sample conversations.
  const offered = async (token?: string) =>
    JSON.stringify((await ask('POST /profile/chat/starters', {}, token)).body.items);
  expect(await offered()).toContain('Who carries the lathe?');
  expect(await offered(newcomer)).not.toContain('lathe');
});

test('proposes a note only if it has words, and finds the note after it was saved', async () => {
  // The word "please" is politeness and must not be taken for the text of the note.
  const events = await chat('Save this as a note, please.');
  expect(events.filter(({ proposal }) => proposal)).toEqual([]);
  expect(wordsOf(events)).toContain('Write what the note should say');
  const note = await propose('Save this as a note. The heron nests early');
  expect(note.proposal.arguments).toMatchObject({ title: 'The heron nests early' });
  await note.resolve('APPROVE');
  // The note is processed after the approval has ended, so the question is repeated until an
  // answer cites it.
  await expect.poll(async () => wordsOf(await chat('Where is the heron?'))).toContain('[1]');
});

test('removes quotes of a deleted recording from answers, and from the rest of stopped answers', async () => {
  const content = [{ inputText: 'What changes?' }, { momentReference: { momentId: 5 } }];
  const [first] = await follow('/profile/chat:stream', { content });
  const answer = async () => {
    const { body } = await ask(`GET /profile/chat/sessions/${first!.sessionId}/messages`);
    return (body.messages as { content: string; references: { content?: string }[] }[])[1]!;
  };
  const said = (await answer()).references[0]!.content!;
  expect((await answer()).content).toContain(said);
  // The question contains the beginning of the quote, so that its answer cites the same recording.
  // The answer is then stopped, which leaves a rest that could still contain the quote.
  const question = `Who said “${said.slice(0, 20)}”?`;
  const { sessionId } = await beginAnswer(question);
  await ask('POST /profile/chat:stop', { idempotency_key: question });
  await ask('POST /__local/release', {});
  await ask('DELETE /moments/5');
  // Covers the references as well as the text, because both hold the quoted words.
  expect(JSON.stringify(await answer())).not.toContain(said);
  // The number after the removed quote stays, as the reference still exists without its content.
  expect((await answer()).content).toMatch(/“…” \[1\]$/);
  expect(wordsOf(await chat('Continue', { sessionId }))).not.toContain(said);
});
