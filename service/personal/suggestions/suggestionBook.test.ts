/*
 * Tests suggestions from the outside, through the HTTP and WebSocket interface of one service that
 * is started once for all tests. A typical test edits a transcript or names the speakers of a
 * conversation, then reads the suggestions or people that result, and polls where the service may
 * still be working. Edits, people and speaker names stay in place for the tests that follow, so a
 * test that reuses a conversation has to bring its own distinctive words or set the speaker names
 * it needs.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import {
  SuggestionEventSchema,
  SuggestionEventsRequestSchema,
} from '#schema/vorlane/profile/v1/suggestion_event_pb.ts';
import { TestClient } from '../../testClient.ts';

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.stop());

test('removes the quotes and suggestions of a deleted conversation, and sends events about it', async () => {
  // This test passes its own token with each request and to the WebSocket, so that it reads and
  // deletes under this account. The other tests leave the token out.
  const { accessToken } = await client.signIn('maud@example.com');
  const ask = async (call: string, body?: object) =>
    JSON.stringify((await client.ask(call, body, accessToken)).body);
  const people = async () => ask('GET /profile/relations');
  const words = async () => ask('GET /suggestions?kind=SUGGESTION_KIND_USER_HOTWORD');
  // Counts quotes, not suggestions: both conversations name “Quill Yard”, which gives one hotword
  // with two quotes, told apart by the id in the text. Without a match the result is null, which
  // fails the length check below and so lets the poll go on.
  const suggested = async () => (await words()).match(/Met \d+ in Quill/g);
  // A conversation that a person quotes, so that its deletion must change people as well as
  // suggestions. It has to differ from `kept`, or there would be one quote instead of two.
  const [, gone] = /"externalId":"(\d+)"/.exec(await people())!;
  const [, kept] = /"id":"(\d+)"/.exec(await ask('GET /moments'))!;
  for (const id of [gone, kept]) {
    const edits = [{ upsert: { text: `Met ${id} in Quill Yard` } }];
    await ask(`PATCH /moments/${id}/transcript`, { edits, expectedTranscriptRevision: 1 });
  }
  // On a busy machine, the service responds before it has searched all conversations of the sample year, so repeat the
  // request.
  await expect.poll(suggested).toHaveLength(2);

  const { messages, send, close } = await client.connect(
    '/ws/suggestions/events',
    'vorlane.v1.suggestion-events',
    SuggestionEventsRequestSchema,
    SuggestionEventSchema,
    accessToken,
  );
  // The cursor is read after the edits, so that the events requested start behind them and only
  // the deletions below can supply the expected ids.
  const [, latest] = /"latestSequence":"(\d+)"/.exec(await ask('GET /suggestions/events/cursor'))!;
  send({ afterSequence: BigInt(latest!) });
  const { suggestions } = JSON.parse(await words()) as { suggestions: { suggestionId: string }[] };
  const ofYard = suggestions.find((each) => JSON.stringify(each).includes('Quill Yard'))!;
  // Returns a function, because `expect.poll` has to collect the ids anew from the messages that
  // have arrived by then. Messages without `changed` add nothing.
  const changedIds = (kind: 'suggestionIds' | 'removedSuggestionIds') => () =>
    messages.flatMap(({ changed }) => changed?.[kind] ?? []);

  // The hotword still has the quote of the other conversation, so it is reported as changed. Once
  // that conversation is deleted too, no quote is left and the id must appear among the removed
  // ones.
  await ask(`DELETE /moments/${gone}`);
  expect(await suggested()).toEqual([`Met ${kept} in Quill`]);
  expect(await people()).not.toContain(`"externalId":"${gone}"`);
  await expect.poll(changedIds('suggestionIds')).toContain(ofYard.suggestionId);
  await ask(`DELETE /moments/${kept}`);
  await expect.poll(changedIds('removedSuggestionIds')).toContain(ofYard.suggestionId);
  close();
});

test('suggests appointments in the time zone of the user’s client, in summer and in winter', async () => {
  // Next year, because `promised` drops appointments that lie before the current time. With this
  // year's dates, the test would fail from July on.
  const year = new Date().getFullYear() + 1;
  const text = 'I will call Bo on 1 July at 10.\nI will call Cy on 1 December at 10.';
  const sources = [{ type: 'SOURCE_TYPE_TEXT', text }];
  // Berlin is two hours ahead of UTC in July and one hour ahead in December, so 10 o'clock becomes
  // 08:00Z and 09:00Z. A single offset taken from the date of the conversation would get July
  // wrong.
  const where = { occurredAt: `${year}-01-01T12:00:00Z`, timeZone: 'Europe/Berlin' };
  const { body } = await client.ask('POST /moments', { sources, ...where });
  const { id } = body.moment as { id: string };
  await client.ask(`POST /moments/${id}/processing-jobs`, {});
  const path = 'GET /suggestions?kind=SUGGESTION_KIND_SCHEDULE_EVENT';
  const suggested = async () => JSON.stringify((await client.ask(path)).body);
  await expect.poll(suggested).toContain(`${year}-12-01T09:00:00Z`);
  expect(await suggested()).toContain(`${year}-07-01T08:00:00Z`);
});

test('asks whose voice it is only until the user has confirmed the speaker', async () => {
  const speakers = ['speaker-1', 'speaker-2'].map((speakerId, index) => ({
    speakerId,
    displayName: `Speaker ${index + 1}`,
  }));
  // Sends the same speakers each time, so that only the confirmed ids differ between the calls.
  const confirm = (...confirmedSpeakerIds: string[]) =>
    client.ask('PATCH /summary/runs/run-1/speaker-map', { speakers, confirmedSpeakerIds });
  const asked = async () =>
    (await client.ask('GET /suggestions?kind=SUGGESTION_KIND_VOICEPRINT')).body.suggestions ?? [];

  await confirm();
  expect(await asked()).toHaveLength(2);
  // One confirmed speaker must not silence the question about the other.
  await confirm('speaker-1');
  expect(await asked()).toMatchObject([
    { voiceprint: { occurrences: [{ speakerId: 'speaker-2' }] } },
  ]);
});

interface Line {
  segmentId: string;
  text: string;
  speaker: { speakerId: string };
}

async function linesOf(momentId: string) {
  const { transcript } = (await client.ask(`GET /moments/${momentId}/transcript`)).body;
  return transcript as { revision: string; segments: Line[] };
}

/**
 * Reads the current revision before each edit, so that tests can change the same conversation one
 * after another. Edits of one conversation must be awaited in turn, because two at once could read
 * the same revision.
 */
async function edit(momentId: string, change: object) {
  const { revision: expectedTranscriptRevision } = await linesOf(momentId);
  const edits = { edits: [change], expectedTranscriptRevision };
  await client.ask(`PATCH /moments/${momentId}/transcript`, edits);
}

test('suggests to-dos and people depending on who speaks', async () => {
  const name = (displayName: string, subject?: string) =>
    client.ask('PATCH /summary/runs/run-1/speaker-map', {
      speakers: [
        { speakerId: 'speaker-1', displayName, subject },
        { speakerId: 'speaker-2', displayName: 'Speaker 2', subject },
      ],
    });
  // Asks for up to 100 suggestions, since a check that something is absent would also pass if it
  // were merely on a later page.
  const suggested = async () =>
    JSON.stringify((await client.ask('GET /suggestions?momentId=1&page.limit=100')).body);
  const { segments } = await linesOf('1');
  const { segmentId } = segments.find(({ speaker }) => speaker.speakerId === 'speaker-1')!;
  await edit('1', { upsert: { segmentId, text: 'I will oil the windlass' } });
  await name('Speaker 1');
  expect(await suggested()).toContain('"title":"Oil the windlass"');
  // The words stay the same and only the speaker map changes. The promise is now someone else's,
  // and `hintsIn` gives to-dos only for the user's own lines. “Anna” is a name worth suggesting,
  // but the placeholder “Speaker 2” is not, although it has the same subject.
  await name('Anna', 'SPEAKER_SUBJECT_OTHER');
  const after = await suggested();
  expect(after).not.toContain('"title":"Oil the windlass"');
  expect(after).toContain('"personName":"Anna"');
  expect(after).not.toContain('"personName":"Speaker 2"');
});

test('suggests a completed to-do again if the user promises it again', async () => {
  // Creates a new conversation on each call, so that the same words count as a second promise and
  // not as an edit of the first.
  async function say(text: string) {
    const sources = [{ type: 'SOURCE_TYPE_TEXT', text }];
    const { moment } = (await client.ask('POST /moments', { sources })).body;
    await client.ask(`POST /moments/${(moment as { id: string }).id}/processing-jobs`, {});
  }
  interface Content {
    title: string;
    sourceTask?: object;
  }
  const suggested = async () => {
    const { body } = await client.ask('GET /suggestions?kind=SUGGESTION_KIND_USER_TODO');
    const found = body.suggestions as { todo: { content: Content } }[] | undefined;
    return found?.map(({ todo }) => todo.content).find(({ title }) => /capstan/.test(title));
  };
  await say('I will grease the capstan.');
  // The suggestion refers to a task only after the summary is written.
  await expect.poll(async () => (await suggested())?.sourceTask).toBeDefined();
  const { sourceTask } = (await suggested())!;
  // The title differs from that of the suggestion on purpose. `isOnList` can then recognize the
  // promise only by its task, not by comparing titles.
  const { body } = await client.ask('POST /todos', { content: { title: 'Grease', sourceTask } });
  expect(await suggested()).toBeUndefined();
  const { todoId, etag: expectedEtag, content } = body as Record<string, string>;
  const status = 'USER_TODO_STATUS_COMPLETED';
  await client.ask(`PUT /todos/${todoId}`, { content, status, expectedEtag });
  await say('I will grease the capstan.');
  await expect.poll(suggested).toBeDefined();
});

test('quotes people with the current words of the transcript', async () => {
  interface Person {
    relationId: string;
    etag: string;
    evidence?: { externalId: string; quote: string }[];
  }
  const people = async () =>
    (await client.ask('GET /profile/relations')).body.relations as Person[];
  const person = (await people()).find(({ evidence }) => evidence)!;
  const [{ externalId, quote }] = person.evidence as [{ externalId: string; quote: string }];
  const { segments } = await linesOf(externalId);
  // Works because a quote is the whole text of a line.
  const { segmentId } = segments.find(({ text }) => text === quote)!;
  // Fetches the person again each time, while `person` keeps the state before the edits, whose
  // etag is compared below.
  const now = async () =>
    (await people()).find(({ relationId }) => relationId === person.relationId)!;

  await edit(externalId, { upsert: { segmentId, text: 'Corrected' } });
  const corrected = await now();
  expect(corrected.evidence![0]).toMatchObject({ quote: 'Corrected' });
  expect(corrected.etag).toBe(person.etag);
  // With the line gone, there are no current words to replace the quote, so it must disappear.
  await edit(externalId, { deleteSegmentId: segmentId });
  expect(JSON.stringify(await now())).not.toContain('Corrected');
});

test('doesn’t suggest a deleted person again when an earlier conversation is corrected', async () => {
  const { relations } = (await client.ask('GET /profile/relations')).body as {
    relations: { relationId: string; personName: string; etag: string }[];
  };
  const { relationId, etag } = relations.find(({ personName }) => personName === 'Tomek')!;
  await client.ask(`DELETE /profile/relations/${relationId}?expected_etag=${etag}`);
  const suggested = async () =>
    JSON.stringify((await client.ask('GET /suggestions?page.limit=100')).body);
  const { segments } = await linesOf('2');
  const { segmentId } = segments.at(-1)!;
  // Correcting a line makes the service search this earlier conversation again. “Elder Yard”
  // proves that the search has happened; without it, the absence of Tomek would prove nothing.
  await edit('2', { upsert: { segmentId, text: 'I will bring coffee to Elder Yard.' } });
  expect(await suggested()).toContain('Elder Yard');
  expect(await suggested()).not.toContain('"personName":"Tomek"');
});

test('sends an event when the words behind a suggestion are corrected', async () => {
  const { segments } = await linesOf('2');
  const [{ segmentId }] = segments as [Line];
  const suggested = async () =>
    JSON.stringify((await client.ask('GET /suggestions?momentId=2&page.limit=100')).body);
  const latest = async () => (await client.ask('GET /suggestions/events/cursor')).body;
  await edit('2', { upsert: { segmentId, text: 'We met in Quill Yard.' } });
  expect(await suggested()).toContain('We met in Quill Yard.');
  // Read only after the first edit shows up in the list. The second edit keeps the hotword “Quill
  // Yard” and changes just its quote, so a newer cursor must come from the changed quote.
  const before = await latest();
  await edit('2', { upsert: { segmentId, text: 'We rowed to Quill Yard.' } });
  expect(await suggested()).toContain('We rowed to Quill Yard.');
  expect(await latest()).not.toEqual(before);
});

test('suggests a repeated promise again unless its to-do is open, and ignores edits of earlier conversations', async () => {
  interface Suggested {
    suggestionId: string;
    etag: string;
    todo: { content: { title: string } };
    evidence: { externalId: string }[];
  }
  const ofInvoice = async () => {
    const { body } = await client.ask('GET /suggestions?kind=SUGGESTION_KIND_USER_TODO');
    return ((body.suggestions ?? []) as Suggested[]).filter(
      ({ todo }) => todo.content.title === 'Send the invoice',
    );
  };
  const restsOn = (suggested: Suggested[]) =>
    suggested.map(({ evidence }) => evidence.map(({ externalId }) => externalId));
  // The order matters: a decision covers the conversations on which the suggestion was based, and
  // each later step uses one that has not been used before.
  const [january, february, march, april] = ['2', '3', '4', '5'] as const;
  const promise = (momentId: string) =>
    edit(momentId, { upsert: { text: 'I will send the invoice' } });
  await promise(january);
  await promise(february);
  await expect.poll(async () => restsOn(await ofInvoice())).toEqual([[january, february]]);
  const [{ suggestionId }] = (await ofInvoice()) as [Suggested];
  // The decision stores the ids 2 and 3. Searching conversation 3 again after the next edit finds
  // the old promise, but its id is among them, so nothing is suggested.
  await client.ask('POST /suggestions:dismiss', { suggestionIds: [suggestionId] });

  await edit(february, { upsert: { text: 'Soon' } });
  expect(await ofInvoice()).toEqual([]);
  // Conversation 4 is not part of the decision, so the promise is open again, and the new
  // suggestion rests on this conversation alone.
  await promise(march);
  await expect.poll(async () => restsOn(await ofInvoice())).toEqual([[march]]);

  const [again] = (await ofInvoice()) as [Suggested];
  await client.ask('POST /suggestions:accept', {
    items: [{ suggestionId: again.suggestionId, expectedEtag: again.etag }],
  });
  // Conversation 5 is not covered by a decision either. This time the open to-do from the accepted
  // suggestion has the same title, so `matchKnown` returns "known".
  await promise(april);
  expect(await ofInvoice()).toEqual([]);
});

test('adds quotes from later conversations to a known person without changing the person’s etag', async () => {
  const { body } = await client.ask('POST /profile/relations', { personName: 'Ottilie Brandt' });
  const { relationId, etag } = body as { relationId: string; etag: string };
  const quote = 'My friend Ottilie Brandt moved.';
  // Two conversations with the same words must give two quotes, because `addQuote` compares the
  // ids of conversations and not the text.
  const moments = ['2', '3'];
  for (const id of moments) await edit(id, { upsert: { text: quote } });
  await client.ask('GET /suggestions');
  await expect
    .poll(async () => (await client.ask(`GET /profile/relations/${relationId}`)).body)
    .toMatchObject({ etag, evidence: moments.map((externalId) => ({ externalId, quote })) });
});

test('files the words of a speaker under the linked person, whatever other people are called', async () => {
  interface Person {
    relationId: string;
    evidence?: { externalId: string }[];
  }
  const add = async (personName: string) =>
    (await client.ask('POST /profile/relations', { personName })).body as unknown as Person;
  // Two people with the same name: the name alone leads to the first, and only a `relationId` can
  // lead to the second.
  const [namesake, anna] = [await add('Anna'), await add('Anna')];
  await add('Berta Schmidt');
  const berta = await add('Berta Meier');
  // Written without a space here and with one in the speaker map, which `isAmong` ignores.
  const taro = await add('山田太郎');
  const name = (...speakers: { displayName: string; relationId?: string }[]) =>
    client.ask('PATCH /summary/runs/run-1/speaker-map', {
      speakers: speakers.map((each, index) => ({ speakerId: `speaker-${index + 1}`, ...each })),
    });
  // Gives undefined if the person has no quotes at all, hence `toBeFalsy` below.
  const quoted = async ({ relationId }: Person) => {
    const { body } = await client.ask(`GET /profile/relations/${relationId}`);
    return (body as unknown as Person).evidence?.some(({ externalId }) => externalId === '1');
  };
  const suggested = async () =>
    JSON.stringify((await client.ask('GET /suggestions?momentId=1&page.limit=100')).body);

  await name({ displayName: 'Anna' }, { displayName: 'Berta' }, { displayName: '山田 太郎' });
  const ofBerta = async () => {
    const { body } = await client.ask('GET /suggestions?kind=SUGGESTION_KIND_PROFILE_RELATION');
    const all = body.suggestions as { relation: { personName: string }; action: string }[];
    return all.find(({ relation }) => relation.personName === 'Berta');
  };
  // With two people of this name, the user must say which one is meant.
  expect(await ofBerta()).toMatchObject({ action: 'SUGGESTION_ACTION_CREATE' });
  expect(await quoted(namesake)).toBe(true);
  expect(await quoted(taro)).toBe(true);
  await name(
    { displayName: 'Anna', relationId: anna.relationId },
    { displayName: 'Berta', relationId: berta.relationId },
  );
  expect(await suggested()).not.toContain('"personName":"Berta"');
  expect([await quoted(anna), await quoted(berta)]).toEqual([true, true]);
  // The namesake loses the quote although the displayed name still fits, because a link to an
  // existing person outweighs the name in `removeWrongQuotes`.
  expect(await quoted(namesake)).toBeFalsy();

  await name({ displayName: 'Anna', relationId: namesake.relationId });
  // The answer isn't needed, but as in the steps above, people are read only after the suggestions
  // have been requested.
  await suggested();
  expect(await quoted(anna)).toBeFalsy();
  expect(await quoted(namesake)).toBe(true);
});

test('gives two people their own words back after the user has swapped their names in a transcript', async () => {
  const people = ['Carla', 'Doris'];
  for (const personName of people) await client.ask('POST /profile/relations', { personName });
  const { segments } = await linesOf('1');
  // Tells who said a quote by its text. The segments are read once, before the renaming, which is
  // enough because names are assigned to speaker ids and the ids stay the same.
  const speakerOf = (text: string) =>
    segments.find((line) => line.text === text)!.speaker.speakerId;
  const name = (...names: string[]) =>
    client.ask('PATCH /summary/runs/run-1/speaker-map', {
      speakers: names.map((displayName, index) => ({
        speakerId: `speaker-${index + 1}`,
        displayName,
      })),
    });
  const speakers = async () => {
    await client.ask('GET /suggestions?momentId=1');
    const { relations } = (await client.ask('GET /profile/relations')).body as {
      relations: { personName: string; evidence?: { quote: string }[] }[];
    };
    return people.map((each) =>
      relations
        .find(({ personName }) => personName === each)!
        .evidence?.map(({ quote }) => speakerOf(quote)),
    );
  };
  await name(...people);
  expect(await speakers()).toEqual([['speaker-1'], ['speaker-2']]);
  // The old quotes must go before new ones are added. `addQuote` accepts one quote per
  // conversation, so a wrong quote left in place would keep out the right one, and Carla would
  // still have the words of speaker-1.
  await name(...people.toReversed());
  expect(await speakers()).toEqual([['speaker-2'], ['speaker-1']]);
});
