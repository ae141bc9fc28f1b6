/*
 * Drives the organizer's calls, and the audience's view of their results, through a test client
 * that is started once for all tests. What one test creates, changes or deletes is still there for
 * the next, so the order of the tests matters and each needs a session title of its own. Most
 * tests create a session in the sample conference `harbour-day`, change it with the etag from the
 * latest answer, and then read it back the way the audience does. `ask` checks the status of each
 * answer, so a line without a visible expectation still tests that the call succeeds or fails as
 * stated.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestClient } from '../testClient.ts';

const client = new TestClient();

beforeAll(() => client.start());
afterAll(() => client.stop());

interface Known {
  conferenceId: string;
  sessionId: string;
  etag: string;
  slug: string;
}

/** Sends a request as the organizer, and expects a response with the given status. */
async function ask<Body = Known>(call: string, body?: object, status = 200) {
  // No token is passed here, so the client's own user, the organizer, makes the request. Tests
  // that need another caller use `client.ask` directly.
  const answer = await client.ask(call, body);
  // The call is the message of the assertion, so a failure names the request that got the wrong
  // status.
  expect(answer, call).toMatchObject({ status });
  return answer.body as Body;
}

/**
 * Reads the list again on each call, because tests change the conference and an etag from an
 * earlier read would be refused. The slug must be in the returned page, or the result is undefined
 * in spite of its type.
 */
async function ownConference(slug: string) {
  const { conferences } = await ask<{ conferences: Known[] }>('GET /organizer/conferences');
  return conferences.find((conference) => conference.slug === slug)!;
}

/**
 * Far in the future, so that a broadcast made during a test takes place before the planned start
 * of its session. The test of rehearsals depends on this.
 */
const startsAt = '2090-01-01T09:00:00Z';

/**
 * Creates an unpublished session and returns it with its path, to which tests append `:publish` or
 * `/broadcasts`. The title is also the idempotency key, so a second call with the same title
 * returns the first session instead of a new one.
 */
async function newSession(title: string) {
  const { conferenceId } = await ownConference('harbour-day');
  const path = `/organizer/conferences/${conferenceId}/sessions`;
  const session = await ask(`POST ${path}`, {
    session: { title, startsAt },
    idempotency: { key: title },
  });
  return { session, path: `${path}/${session.sessionId}` };
}

/** Returns the id of a recording that has minutes. */
async function writtenMoment() {
  const { moments } = await ask<{
    moments: { id: string; status: string; durationSec?: number }[];
  }>('GET /moments?limit=50');
  // A recording counts as written if its length is known and not 0 and its status ends with DONE.
  // The first match is taken, so repeated calls can return the same recording.
  return moments.find((moment) => moment.durationSec && moment.status.endsWith('DONE'))!.id;
}

// Plays two clients that read the same version. The first change gets a new etag, so the second
// change and the deletion, which still carry the old one, get 409. The title at the end shows that
// the refused change left no trace.
test('refuses to change or delete a session if it has changed since the client read it', async () => {
  const { session, path } = await newSession('Tides');
  const again = await newSession('Tides');
  expect(again.session.sessionId).toBe(session.sessionId);
  const change = { expectedEtag: session.etag, session: { title: 'High tides', startsAt } };
  const changed = await ask(`PUT ${path}`, change);
  await ask(`PUT ${path}`, { ...change, session: { title: 'Low tides', startsAt } }, 409);
  await ask(`DELETE ${path}?expected_etag=${session.etag}`, undefined, 409);
  // Publishing needs the etag from the accepted change, as the one from the creation is outdated
  // by now.
  await ask(`POST ${path}:publish`, { expectedEtag: changed.etag, published: true });
  const shown = `GET /conferences/harbour-day/sessions/${session.sessionId}`;
  expect(await ask(shown)).toMatchObject({ detail: { session: { title: 'High tides' } } });
});

test('removes the end of a session and the last day of a conference when a change leaves them out', async () => {
  const { session, path } = await newSession('Ends');
  const about = { title: 'Ends', startsAt };
  // The end equals the start, so this also shows that a session of no length is accepted.
  const ending = { expectedEtag: session.etag, session: { ...about, endsAt: startsAt } };
  const { etag } = await ask(`PUT ${path}`, ending);
  const open = await ask(`PUT ${path}`, { expectedEtag: etag, session: about });
  expect(open).not.toHaveProperty('endsAt');

  const { conferenceId, ...conference } = await ownConference('harbour-day');
  // Without a last day to begin with, the final check would pass even if the change removed
  // nothing.
  expect(conference).toHaveProperty('endsOn');
  // An update takes the conference as a whole, so everything that was read is sent back, except
  // for the last day.
  const changed = await ask(`PUT /organizer/conferences/${conferenceId}`, {
    ...conference,
    expectedEtag: conference.etag,
    endsOn: undefined,
  });
  expect(changed).not.toHaveProperty('endsOn');
});

test('refuses to delete a venue that a session uses, and to use the venue of another conference', async () => {
  const { session, path } = await newSession('Halls');
  // Turns `/organizer/conferences/7/sessions/12` into `/organizer/conferences/7/venues`.
  const halls = path.replace(/sessions\/.*/, 'venues');
  const hall = await ask<{ venueId: string; etag: string }>(`POST ${halls}`, {
    venue: { slug: 'pier', name: 'Pier' },
  });
  const { venueId } = hall;
  const about = { title: 'Halls', startsAt };
  const moved = await ask(`PUT ${path}`, {
    expectedEtag: session.etag,
    session: { ...about, venueId },
  });
  const removal = `DELETE ${halls}/${venueId}?expected_etag=${hall.etag}`;
  // The etag is current, so the 400 comes from the session that still uses the venue. An outdated
  // etag would give 409.
  await ask(removal, undefined, 400);
  // Leaving out `venueId` takes the session out of the venue. The same removal, with the same
  // etag, then succeeds.
  await ask(`PUT ${path}`, { expectedEtag: moved.etag, session: about });
  await ask(removal);

  const { conferenceId } = await ownConference('sharing-streets');
  const { venues } = await ask<{ venues: { venueId: string }[] }>(
    `GET /organizer/conferences/${conferenceId}`,
  );
  // The client's user organizes this other conference, too, so the 404 below is about the venue's
  // conference and not about its owner.
  const elsewhere = { ...about, venueId: venues[0]!.venueId };
  // Turns `/organizer/conferences/7/sessions/12` into `POST /organizer/conferences/7/sessions`,
  // which creates a session.
  await ask(path.replace(/^(.*)\/\d+$/, 'POST $1'), { session: elsewhere }, 404);
});

/**
 * Matches the answer of the chat to a question whose words occur in no recording of the session.
 * It is a matcher, so it works only inside `toEqual` and the like.
 */
const noAnswer = expect.stringContaining('nobody has said these words');

test('shows the audience a recording that was added to a session, until it is removed', async () => {
  const { session, path } = await newSession('Nets');
  await ask(`POST ${path}:publish`, { expectedEtag: session.etag, published: true });
  const id = await writtenMoment();
  await ask(`POST ${path}:attach-moment`, { momentId: id });
  // Devices repeat this request after a reconnection. The second one must find the recording in
  // place and leave the count at 1.
  const attached = await ask(`POST ${path}:attach-moment`, { momentId: id });
  expect(attached).toMatchObject({ hasMinutes: true, broadcastCount: 1 });
  const shown = `/conferences/harbour-day/sessions/${session.sessionId}`;
  const { detail } = await ask<{
    detail: { broadcast: { broadcastId: string }; transcript: { segments: { text: string }[] } };
  }>(`GET ${shown}`);
  expect(detail).toMatchObject({ document: {}, transcript: {} });
  const { broadcastId } = detail.broadcast;
  await ask(`GET ${shown}/broadcasts/${broadcastId}/replay-access`);
  const [{ text }] = detail.transcript.segments as [{ text: string }];
  // The first message repeats a line of the talk, so the chat can answer with a quote. The second
  // has a word that the talk lacks. They are sent one after the other, which fixes their order in
  // the history.
  for (const message of [text, 'Xylophones?'])
    await client.follow(`${shown}/chat:stream`, { message, idempotencyKey: message });
  // Reads the history from the service each time, because removing the recording must also change
  // what was already said.
  const said = async () => {
    const { messages } = await ask<{ messages: { content: string }[] }>(
      `GET ${shown}/chat/history`,
    );
    return messages.map(({ content }) => content);
  };
  expect(await said()).toEqual([text, expect.stringContaining(text), 'Xylophones?', noAnswer]);
  expect(await ask(`POST ${path}:detach-moment`, { broadcastId })).not.toHaveProperty('hasMinutes');
  // The question about the talk goes together with its answer, as both contain words of the
  // removed recording. The other pair quotes nothing and stays.
  expect(await said()).toEqual(['Xylophones?', noAnswer]);
});

test('shows the audience corrected minutes in every language', async () => {
  const { session, path } = await newSession('Herons');
  await ask(`POST ${path}:publish`, { expectedEtag: session.etag, published: true });
  const { moments } = await ask<{ moments: { id: string; title: string }[] }>(
    'GET /moments?limit=50',
  );
  const { id } = moments.find(({ title }) => title === '周六去湿地观鸟')!;
  await ask(`POST ${path}:attach-moment`, { momentId: id });
  const shown = `GET /conferences/harbour-day/sessions/${session.sessionId}`;
  // Each round corrects the title of another section: the first in the English minutes, the second
  // without naming a language. Both the main document and the first entry of `documents` must then
  // contain the new title.
  for (const [language, title] of [
    ['en', 'Grey herons'],
    ['', '苍鹭'],
  ]) {
    // Read again in each round, because a change must name the revision of the document that it is
    // based on, and the first round has changed the document.
    const { document } = await ask<{
      document: { documentId: string; revision: string; templates: { templateId: string }[] };
    }>(`GET /moments/${id}?includes=MOMENT_INCLUDE_DOCUMENT`);
    // The recording needs at least two sections, since the second round edits the one at index 1.
    const section = document.templates.at(language ? 0 : 1)!;
    await ask(`PUT /summary/documents/${document.documentId}/templates/${section.templateId}`, {
      expected_document_revision: document.revision,
      language,
      template: { ...section, title },
    });
    const { detail } = await ask<{ detail: { document: object; documents: object[] } }>(
      `${shown}?languages=en`,
    );
    for (const minutes of [detail.document, detail.documents[0]])
      expect(JSON.stringify(minutes)).toContain(title);
  }
});

test('no longer quotes a recording in the chat after it was deleted', async () => {
  const { session, path } = await newSession('Oars');
  await ask(`POST ${path}:publish`, { expectedEtag: session.etag, published: true });
  // Both recordings are to join one broadcast, so it is created first and named in each
  // attachment. Without its id, each recording would get a broadcast of its own.
  const { broadcastId } = await ask<{ broadcastId: string }>(`POST ${path}/broadcasts:prepare`, {});
  const { moments } = await ask<{ moments: { id: string; durationSec?: number }[] }>(
    'GET /moments?limit=50',
  );
  // Takes the last two recordings, while `writtenMoment` takes the first that fits, because one of
  // these is deleted below and later tests still need a written recording.
  const recorded = moments.filter(({ durationSec }) => durationSec).slice(-2);
  const texts: string[] = [];
  for (const { id } of recorded) {
    await ask(`POST ${path}:attach-moment`, { momentId: id, broadcastId });
    const { transcript } = await ask<{ transcript: { segments: { text: string }[] } }>(
      `GET /moments/${id}/transcript`,
    );
    texts.push(transcript.segments[0]!.text);
  }
  const shown = `/conferences/harbour-day/sessions/${session.sessionId}`;
  for (const message of texts)
    await client.follow(`${shown}/chat:stream`, { message, idempotencyKey: message });
  await ask(`DELETE /moments/${recorded[0]!.id}`);
  const { messages } = await ask<{ messages: { content: string }[] }>(`GET ${shown}/chat/history`);
  // Only the question about the second recording and its answer remain. The broadcast itself still
  // exists, so the quotes must be told apart by recording.
  expect(messages.map(({ content }) => content)).toEqual([
    texts[1],
    expect.stringContaining(texts[1]!),
  ]);
});

test('shows the audience the names of speakers, but not what the organizer knows about them', async () => {
  const { session, path } = await newSession('Sails');
  await ask(`POST ${path}:publish`, { expectedEtag: session.etag, published: true });
  await ask(`POST ${path}:attach-moment`, { momentId: '1' });
  // Bypasses `ask`, so that the session is read as a guest and not as its organizer.
  const shown = await client.ask(
    `GET /conferences/harbour-day/sessions/${session.sessionId}`,
    undefined,
    '',
  );
  // Compares the answers as JSON text, so that a word is found at whatever depth it occurs.
  const [told, known] = [shown.body, await ask('GET /moments/1/transcript')].map((body) =>
    JSON.stringify(body),
  );
  // Proves that the organizer's own transcript has this mark. Otherwise its absence from the
  // public answer would show nothing.
  expect(known).toContain('SELF');
  expect(told).not.toContain('SELF');
  expect(told).toContain('displayName');
});

test('allows only one broadcast of a session at a time, which can be resumed until it is completed', async () => {
  const { session, path } = await newSession('Ropes');
  const prepare = `POST ${path}/broadcasts:prepare`;
  const { broadcastId } = await ask<{ broadcastId: string }>(prepare, {});
  await ask(prepare, {}, 400);
  expect(await ask(prepare, { resumeBroadcastId: broadcastId })).toMatchObject({ resumed: true });
  // A session can't be deleted while its broadcast is open, even with an etag.
  await ask(`DELETE ${path}?expected_etag=${session.etag}`, undefined, 400);
  const completion = `POST ${path}/broadcasts/${broadcastId}:complete`;
  await ask(completion, {});
  // Completing twice must succeed, so that a device can repeat the request if it missed the
  // answer.
  await ask(completion, {});
  await ask(prepare, { resumeBroadcastId: broadcastId }, 400);
  // The resumed broadcast kept its number 1, so the next new one gets 2.
  expect(await ask(prepare, {})).toMatchObject({ sequence: 2 });
});

test('hides a rehearsal from guests unless its session is moved back to it, and keeps showing a talk when its session is moved', async () => {
  const { session, path } = await newSession('Sirens');
  let { etag } = await ask(`POST ${path}:publish`, { expectedEtag: session.etag, published: true });
  // Moves the start of the session and keeps the new etag, because each change makes the previous
  // one outdated.
  const planFor = async (begin: string) => {
    const change = { expectedEtag: etag, session: { title: 'Sirens', startsAt: begin } };
    ({ etag } = await ask(`PUT ${path}`, change));
  };
  const shown = `GET /conferences/harbour-day/sessions/${session.sessionId}`;
  // Returns the ids of the broadcasts that the audience can choose from. It also checks that the
  // session agrees with that list: the same count, and the first of the list as the broadcast on
  // show. If the list is empty, both sides of the last check are undefined.
  const offered = async () => {
    const { detail } = await ask<{
      detail: { session: { broadcastCount?: number }; broadcast?: { broadcastId: string } };
    }>(shown);
    const { broadcasts } = await ask<{ broadcasts: { broadcasts?: { broadcastId: string }[] } }>(
      `${shown}/broadcasts`,
    );
    const ids = (broadcasts.broadcasts ?? []).map(({ broadcastId }) => broadcastId);
    expect(detail.session.broadcastCount ?? 0).toBe(ids.length);
    expect(detail.broadcast?.broadcastId).toBe(ids[0]);
    return ids;
  };
  const { broadcastId } = await ask<{ broadcastId: string }>(`POST ${path}/broadcasts:prepare`, {});
  await ask(`POST ${path}/broadcasts/${broadcastId}:complete`, {});
  // A slow device adds its recording only now, after the end of the broadcast.
  const rehearsed = await ask(`POST ${path}:attach-moment`, { momentId: '1', broadcastId });
  expect(rehearsed).toMatchObject({ broadcastCount: 1 });
  // The organizer sees the rehearsal in the count, but it doesn't give the session minutes.
  expect(rehearsed).not.toHaveProperty('hasMinutes');
  expect(await offered()).toEqual([]);
  // Guests could guess the id of a rehearsal, but only organizers may open it.
  const byNumber = [
    `${shown}?broadcast_id=${broadcastId}`,
    `${shown}/broadcasts/${broadcastId}/replay-access`,
  ];
  for (const address of byNumber) {
    // The organizer gets 200 for the same address that is a 404 for a guest.
    await ask(address);
    expect(await client.ask(address, undefined, ''), address).toMatchObject({ status: 404 });
  }
  // With the start in 2020, the broadcast of today comes after it and is no longer a rehearsal.
  await planFor('2020-01-01T09:00:00Z');
  expect(await offered()).toEqual([broadcastId]);

  const talk = await ask<{ broadcastId: string }>(`POST ${path}/broadcasts:prepare`, {});
  await ask(`POST ${path}:attach-moment`, {
    momentId: await writtenMoment(),
    broadcastId: talk.broadcastId,
  });
  await ask(`POST ${path}/broadcasts/${talk.broadcastId}:complete`, {});
  // The start is in 2090 again, so both broadcasts took place before it. The talk stays, because
  // it was held when the session had already begun, while the rehearsal is hidden once more.
  await planFor(startsAt);
  expect(await offered()).toEqual([talk.broadcastId]);
});

test('still shows the earlier broadcast after the recording of a later one was deleted', async () => {
  const { session, path } = await newSession('Gales');
  await ask(`POST ${path}:publish`, { expectedEtag: session.etag, published: true });
  const shown = `GET /conferences/harbour-day/sessions/${session.sessionId}`;
  await ask(`POST ${path}:attach-moment`, { momentId: await writtenMoment() });
  const { detail } = await ask<{ detail: object }>(shown);
  const sources = [{ type: 'SOURCE_TYPE_TEXT', text: 'Too early' }];
  const { moment } = await ask<{ moment: { id: string } }>('POST /moments', { sources });
  // No broadcast is named and the recording is new to the session, so it gets a second, later
  // broadcast.
  await ask(`POST ${path}:attach-moment`, { momentId: moment.id });
  await ask(`DELETE /moments/${moment.id}`);
  // Compares the whole answer with the one from before, so nothing of the later broadcast may be
  // left in it.
  expect((await ask<{ detail: object }>(shown)).detail).toEqual(detail);
});

test('lets organizers take over the sample talk, and then shows their recording instead', async () => {
  const { conferenceId } = await ownConference('harbour-day');
  const { sessions } = await ask<{ sessions: { sessions: (Known & { live?: boolean })[] } }>(
    `GET /organizer/conferences/${conferenceId}/sessions`,
  );
  // Expects the sample talk to be the first live session in the list.
  const { sessionId } = sessions.sessions.find(({ live }) => live)!;
  const shown = `GET /conferences/harbour-day/sessions/${sessionId}`;
  const path = `/organizer/conferences/${conferenceId}/sessions/${sessionId}`;
  const { detail } = await ask<{ detail: { broadcast: { broadcastId: string } } }>(shown);
  const { broadcastId } = detail.broadcast;
  // The talk is already live, so it is resumed by its id instead of started anew.
  await ask(`POST ${path}/broadcasts:prepare`, { resumeBroadcastId: broadcastId });
  await ask(`POST ${path}:attach-moment`, { momentId: await writtenMoment(), broadcastId });
  await ask(`POST ${path}/broadcasts/${broadcastId}:complete`, {});
  expect(await ask(shown)).toMatchObject({ detail: { session: { hasMinutes: true } } });
});

test('refuses to add another user’s recording to a broadcast', async () => {
  const { path } = await newSession('Wrecks');
  const { accessToken } = await client.signIn('new@example.com');
  const { body } = await client.ask('POST /moments', { title: 'Private' }, accessToken);
  const { id: momentId } = body.moment as { id: string };
  const { broadcastId } = await ask<{ broadcastId: string }>(`POST ${path}/broadcasts:prepare`, {});
  // The broadcast belongs to the caller, so the 404 can only be about the recording, which is
  // looked up among the caller's own.
  await ask(`POST ${path}:attach-moment`, { momentId, broadcastId }, 404);
});

test('lists conferences that have no dates yet', async () => {
  const about = { slug: 'some-day', name: 'Some day' };
  const { conference } = await ask<{ conference: Known }>('POST /organizer/conferences', about);
  // An update needs the whole conference, so the slug and name are sent again along with the new
  // status. Both days stay unset.
  const change = { ...about, status: 'CONFERENCE_STATUS_PUBLISHED', expectedEtag: conference.etag };
  await ask(`PUT /organizer/conferences/${conference.conferenceId}`, change);
  expect(await ask('GET /conferences')).toMatchObject({
    conferences: expect.arrayContaining([expect.objectContaining({ slug: 'some-day' })]) as object,
  });
});

test('lets only its organizer open a conference for changes', async () => {
  const { conferenceId } = await ownConference('harbour-day');
  const { path: session } = await newSession('Locks');
  const { accessToken } = await client.signIn('new@example.com');
  const conference = `/organizer/conferences/${conferenceId}`;
  // A stranger gets 404 and not 403, so the answer doesn't reveal that the conference exists. The
  // soft expectation lets all three calls be checked even if the first one fails.
  for (const call of [`GET ${conference}`, `PUT ${conference}`, `POST ${session}:publish`]) {
    const body = call.startsWith('GET') ? undefined : { published: true };
    expect.soft((await client.ask(call, body, accessToken)).status, call).toBe(404);
  }
});
