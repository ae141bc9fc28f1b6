/*
 * Tests the profile by sending whole requests and reading the replies, so the effects on hotwords,
 * voiceprints, transcripts and suggestions are covered too. One client is started for all tests,
 * and what a test stores is still there for the next. Tests therefore use names of their own or
 * sign in as another user. Most writes need the etag from the reply before, which is why etags are
 * carried from step to step. Lists, texts and numbers that are empty or zero are missing from the
 * JSON replies, and several checks for undefined or absent properties rest on that.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { dayMs } from '../core/days.ts';
import { TestClient } from '../testClient.ts';

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.stop());

/**
 * Without a token, the client decides which user asks. Tests that need a different account pass
 * the token from signIn.
 */
const ask = async (call: string, body?: object, token?: string) => {
  const reply = await client.ask(call, body, token);
  // oxlint-disable-next-line typescript/no-explicit-any -- the answers are read as they come
  return { status: reply.status, body: reply.body as any };
};

test('updates only the fields of a goal that are in the mask, or all fields without a mask', async () => {
  const { profileEtag: before } = (await ask('GET /profile')).body;
  const content = { title: 'Swim', kind: 'PROFILE_GOAL_KIND_HABIT' };
  const goal = (
    await ask('POST /profile/goals', { content, progressTarget: 5, dueAt: '2030-01-01T00:00:00Z' })
  ).body;
  const at = `PATCH /profile/goals/${goal.goalId}`;
  // Only the field in the mask may change, so the content, the target and the due date have to
  // survive although the request leaves them out.
  const counted = await ask(at, {
    progressCurrent: 2,
    updateMask: 'progressCurrent',
    expectedEtag: goal.etag,
  });
  expect(counted.body).toMatchObject({ content, progressCurrent: 2, progressTarget: 5 });
  expect(counted.body.dueAt).toBeDefined();

  // The update above has given the goal a new etag, so the one from its creation is now out of
  // date.
  const stale = await ask(at, { content, expectedEtag: goal.etag });
  expect(stale).toMatchObject({ status: 409, body: { code: 'PROFILE_RESOURCE_ETAG_MISMATCH' } });

  // Without a mask the goal is replaced as a whole, and what the request leaves out, here the due
  // date and the target, is cleared.
  const whole = await ask(at, { content, expectedEtag: counted.body.etag });
  expect(whole.body).not.toHaveProperty('dueAt');
  expect(whole.body).not.toHaveProperty('progressTarget');
  // A change to a goal must also show in the etag of the profile, or clients would keep an old
  // copy of it.
  expect((await ask('GET /profile')).body.profileEtag).not.toBe(before);
});

test('updates a person’s hotwords when the person’s names change, but restores no deleted one', async () => {
  const named = { syncHotwords: true, personName: 'Zoltán', aliases: ['Zoli'] };
  const { relationId, etag } = (await ask('POST /profile/relations', named)).body;
  // Counts only hotwords linked to this person, since the user may have others.
  const hotwords = async () =>
    ((await ask('GET /users/me/hotwords')).body.hotwords as Record<string, string>[]).filter(
      (each) => each.linkedRelationId === relationId,
    );
  const phrases = async () => (await hotwords()).map(({ phrase }) => phrase);
  // The main name comes first, then the aliases, in the order in which syncNameHotwords adds them.
  expect(await phrases()).toEqual(['Zoltán', 'Zoli']);
  const [first] = await hotwords();
  // Removes the hotword Zoltán, as a user would who does not want it.
  await ask(`DELETE /users/me/hotwords/${first!.hotwordId}?expected_etag=${first!.etag}`);
  // Zoli is no longer a name, so its hotword goes. Zoltar is new and gets one. Zoltán was a name
  // before and still is, so its missing hotword is not added again.
  const renamed = { ...named, aliases: ['Zoltar'], description: 'Tall', expectedEtag: etag };
  await ask(`PUT /profile/relations/${relationId}`, renamed);
  expect(await phrases()).toEqual(['Zoltar']);
});

test('stores a hotword only once, even in another spelling', async () => {
  const add = async (phrase: string) =>
    (await ask('POST /users/me/hotwords', { phrase })).body.hotword.hotwordId;
  // Both calls must return the same id, which shows that the second found the first hotword and
  // did not store another.
  expect(await add('Mill Lane')).toBe(await add('mill lane'));
});

test('finds conversations by the old and new names of a person, and keeps the old name in them', async () => {
  const { relations } = (await ask('GET /profile/relations')).body;
  const { relationId, etag: expectedEtag } = relations.find(
    ({ personName }: { personName: string }) => personName === 'Nadia',
  );
  const search = async (name: string) => (await ask(`GET /moments?query=${name}`)).body.moments;
  // Found before the rename, so that the same title can be expected afterwards under each name.
  const [{ id, title, summaryRunId }] = await search('Nadia');
  // No match gives undefined and not an empty list.
  expect(await search('Lena')).toBeUndefined();

  const renamed = { personName: 'Lena Berg', expectedEtag };
  const { etag } = (await ask(`PUT /profile/relations/${relationId}`, renamed)).body;
  // Contains the old name, a part of the new one, and the new one in full with its space encoded.
  const both = ['Nadia', 'Lena', 'Lena%20Berg'];
  // The array must match in length too, so each name has to find exactly this one conversation,
  // with its title unchanged.
  for (const name of both) expect(await search(name)).toMatchObject([{ title }]);
  // Asks about Lena, though the conversation was recorded when she was still called Nadia.
  const input = { content: [{ inputText: 'What did Lena ask?' }], idempotency: { key: 'lena' } };
  expect(await client.follow('/profile/chat:stream', input)).toContain('I asked three firms');

  // Ties a speaker in the transcript to the person, under the name she has at this point.
  const speakers = [{ speakerId: 'speaker-2', displayName: 'Lena Berg', relationId }];
  await ask(`PATCH /summary/runs/${summaryRunId}/speaker-map`, { speakers });
  const speaker = async () =>
    (await ask(`GET /moments/${id}/transcript`)).body.transcript.segments[0].speaker;
  // A second rename must not reach the transcript: the speaker keeps the name that was set in the
  // speaker map.
  const again = { personName: 'Lena (difficult client)', expectedEtag: etag };
  await ask(`PUT /profile/relations/${relationId}`, again);
  expect(await speaker()).toMatchObject({ displayName: 'Lena Berg', relationId });

  // The merge goes into a person with another id, so now the speaker's link has to follow, while
  // the displayed name still stays.
  const other = (await ask('POST /profile/relations', { personName: 'Helena' })).body;
  const { relationId: targetRelationId, etag: otherEtag } = other;
  // The etag is that of the target, the only person whose etag a merge checks.
  const merged = { targetRelationId, sourceRelationIds: [relationId], expectedEtag: otherEtag };
  await ask('POST /profile/relations:merge', merged);
  expect(await speaker()).toMatchObject({
    displayName: 'Lena Berg',
    relationId: targetRelationId,
  });
});

test('keeps the edges and voiceprints of people who are merged', async () => {
  // Promise.all keeps the order of the names, whichever request finishes first.
  const [ann, anna, bob, cleo] = await Promise.all(
    ['Ann', 'Anna', 'Bob', 'Cleo'].map(
      async (personName) => (await ask('POST /profile/relations', { personName })).body,
    ),
  );
  const audioSample = { sampleRate: 16_000 };
  // The voiceprint bears the exact name of the person it is linked to. That is the condition for
  // it to take on new names later.
  const voice = { audioSample, linkRelationId: anna.relationId, displayName: 'Anna' };
  await ask('POST /voiceprint-registration-jobs', voice);
  // Returns the reply, so that the test can also check a tie that is refused.
  const tie = (from: string, toRelationId: string, description = '', type = 'FRIEND') => {
    const roles = [{ type: `VORLANE_PROFILE_RELATION_TYPE_${type}` }];
    const about = { fromRelationId: from, toRelationId, description, roles };
    return ask('POST /profile/relation-edges', about);
  };
  await tie(anna.relationId, bob.relationId, 'Row');
  // Joins the two people who are about to be merged. Afterwards it would lead from Ann to herself,
  // so it must be gone.
  await tie(anna.relationId, ann.relationId);
  await tie(bob.relationId, ann.relationId, 'Sing');
  await tie(anna.relationId, cleo.relationId, 'At work', 'COLLEAGUE');
  await tie(ann.relationId, cleo.relationId, 'At school');
  // With Anna now Ann, two friendships between Ann and Bob meet. They become one edge, which keeps
  // the direction from Bob to Ann and both descriptions. The ties to Cleo differ in type,
  // colleague and friend, so both remain.
  const { body } = await ask('POST /profile/relations:merge', {
    targetRelationId: ann.relationId,
    sourceRelationIds: [anna.relationId],
    expectedEtag: ann.etag,
  });
  expect(body.relation).toMatchObject({ personName: 'Ann', aliases: ['Anna'] });
  // The id of a merged person is no longer valid for new edges.
  expect(await tie(bob.relationId, anna.relationId)).toMatchObject({ status: 404 });
  const ties = await ask(`GET /profile/relation-edges?relationId=${ann.relationId}`);
  expect(ties.body.edges).toMatchObject([
    { fromRelationId: bob.relationId, toRelationId: ann.relationId, description: 'Sing\nRow' },
    { fromRelationId: ann.relationId, toRelationId: cleo.relationId, description: 'At work' },
    { fromRelationId: ann.relationId, toRelationId: cleo.relationId, description: 'At school' },
  ]);
  const voiceNow = async () => (await ask('GET /voiceprints')).body.voiceprints[0];
  // The voiceprint was called Anna like its person, so it gets the name of the target along with
  // the new link.
  expect(await voiceNow()).toMatchObject({ displayName: 'Ann', linkedRelationId: ann.relationId });
  const at = `/profile/relations/${ann.relationId}`;
  const renamed = { personName: 'Anne', expectedEtag: body.relation.etag };
  const { etag } = (await ask(`PUT ${at}`, renamed)).body;
  expect(await voiceNow()).toMatchObject({ displayName: 'Anne' });
  // The name on the voiceprint outlives the deleted person. Only the link is emptied, and an empty
  // link does not appear in the reply.
  await ask(`DELETE ${at}?expectedEtag=${etag}`);
  expect(await voiceNow()).toMatchObject({ displayName: 'Anne' });
  expect(await voiceNow()).not.toHaveProperty('linkedRelationId');
});

test('skips a suggested alias if the person was deleted, and accepts the other suggestions', async () => {
  const agnes = (await ask('POST /profile/relations', { personName: 'Agnes Moor' })).body;
  const { suggestions } = (await ask('GET /suggestions?page.limit=100')).body;
  // Looks for the suggestion that concerns the person just added, by her id.
  const merged = suggestions.find(
    (each: { targetResourceId?: string }) => each.targetResourceId === agnes.relationId,
  );
  const hotword = suggestions.find((each: object) => 'hotword' in each);
  // The suggestion was read before this, so the request below still names a person who no longer
  // exists.
  await ask(`DELETE /profile/relations/${agnes.relationId}?expected_etag=${agnes.etag}`);
  const items = [merged, hotword].map(({ suggestionId, etag: expectedEtag }) => ({
    suggestionId,
    expectedEtag,
  }));
  // One suggestion that cannot be applied must not make the whole request fail.
  expect((await ask('POST /suggestions:accept', { items })).body).toMatchObject({
    accepted: [{ suggestionId: hotword.suggestionId }],
    skipped: [
      { suggestionId: merged.suggestionId, reason: 'SUGGESTION_SKIP_REASON_RESOURCE_MISSING' },
    ],
  });
  // The skipped suggestion must not be offered again.
  const left = (await ask('GET /suggestions?page.limit=100')).body.suggestions;
  expect(left).not.toContainEqual(expect.objectContaining({ suggestionId: merged.suggestionId }));
});

test('asks one question after the other, and returns a persona', async () => {
  const { accessToken } = await client.signIn('new@example.com');
  const answer = (body: object) => ask('POST /profile/onboarding/answers', body, accessToken);
  const tendency = { tendency: { values: [7, 1, 1, 1, 7] } };
  const goals = { goals: { customGoal: 'Sing' } };
  // The goals are the second step, so they are refused while the first is unanswered.
  expect((await answer(goals)).body.code).toBe('PROFILE_ONBOARDING_STEP_CONFLICT');
  expect((await answer(tendency)).body).toMatchObject({ step: 'PROFILE_ONBOARDING_STEP_GOALS' });
  expect((await answer(goals)).body).toMatchObject({
    status: 'PROFILE_ONBOARDING_STATUS_COMPLETED',
    personality: { code: 'INTJM', title: 'The dreaming leopard' },
    startingPoint: { customGoal: 'Sing' },
  });
  // The goal written during onboarding has to appear among the user's goals, and as the only one.
  const { body } = await ask('GET /profile/goals', undefined, accessToken);
  expect(body.goals).toMatchObject([{ content: { title: 'Sing' } }]);
});

test('returns people, attention, insights and memories from a year of conversations', async () => {
  const { accessToken } = await client.signIn('maud@example.com');
  const get = async (path: string) => (await ask(`GET ${path}`, undefined, accessToken)).body;
  const day = new Date().toISOString().slice(0, 10);
  const profile = await get('/profile');
  // This account has more people and goals than the profile itself returns.
  expect(profile).toMatchObject({ relationsTruncated: true, goalsTruncated: true });
  expect(profile.profile.recentAttention.topics.length).toBeGreaterThan(5);
  // This token must lead to the last page, so no further one comes back. The page info may then be
  // missing altogether, hence the fallback.
  const { pageInfo } = await get('/profile/relations?page.page_token=400');
  expect(pageInfo ?? {}).not.toHaveProperty('nextPageToken');
  expect((await get('/profile/recent-insights')).collection.insights.length).toBeGreaterThan(2);
  const { recall } = await get(`/profile/temporal-recall?day=${day}`);
  // Demands at least two digits, so ten conversations or more.
  const comparison = expect.stringMatching(/^\d{2,} conversations since then$/);
  expect(recall).toMatchObject({ yearly: [{ comparison }], monthly: [{ comparison }] });
  // Going back 31 days leads to an earlier month on any day, even on the 31st, so the month asked
  // for is over.
  const month = new Date(Date.now() - 31 * dayMs).toISOString().slice(0, 7);
  const { composition } = await get(`/profile/conversation-composition?month=${month}`);
  expect(composition.functionShares.length).toBeGreaterThan(3);
});

test('returns as many quotes as an insight announces', async () => {
  // A total of 0 is missing from the reply, so the default lets such insights be filtered out.
  const words = async () =>
    (await ask('GET /profile/recent-insights')).body.collection.insights.filter(
      ({ evidenceTotal = 0 }) => evidenceTotal > 0,
    );
  const [{ insightId, evidence }] = await words();
  // Adds nine segments that consist of the insight's own word, taken from its id, so that there is
  // much more to quote.
  const edits = Array(9).fill({ upsert: { text: insightId.replace('word-', '') } });
  const { externalId } = evidence[0].origin;
  const edited = { edits, expectedTranscriptRevision: 1 };
  expect((await ask(`PATCH /moments/${externalId}/transcript`, edited)).status).toBe(200);
  // Reads the insights again, since both the totals and the quotes may have changed with the
  // transcript.
  for (const each of await words()) expect(each.evidence).toHaveLength(each.evidenceTotal);
});

test('compares two weeks only if more was recorded in one of them', async () => {
  const { accessToken } = await client.signIn('new@example.com');
  const add = (daysAgo: number, durationSec: number) => {
    const occurredAt = new Date(Date.now() - daysAgo * dayMs);
    return ask('POST /moments', { title: 'Tides', durationSec, occurredAt }, accessToken);
  };
  const headlines = async () =>
    (
      await ask('GET /profile/recent-insights', undefined, accessToken)
    ).body.collection.insights?.map(({ headline }: { headline: string }) => headline);
  // One conversation falls in the week before and one in the latest week. Both last 0 seconds, so
  // neither week has more and no insight appears.
  await add(10, 0);
  await add(1, 0);
  expect(await headlines()).toBeUndefined();
  // Now 600 seconds stand against 0, which is enough for the comparison.
  await add(1, 600);
  expect(await headlines()).toEqual(['You recorded more than the week before']);
});
