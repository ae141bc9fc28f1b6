import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestClient } from '../../testClient.ts';

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.stop());

test('what was said in a deleted conversation is quoted nowhere, and suggests nothing by itself', async () => {
  const { accessToken } = await client.signIn('maud@example.com');
  const ask = async (call: string, body?: object) =>
    JSON.stringify((await client.ask(call, body, accessToken)).body);
  const people = async () => ask('GET /profile/relations');
  const suggested = async () =>
    (await ask('GET /suggestions?kind=SUGGESTION_KIND_USER_HOTWORD')).match(/Met \d+ in Quill/g);
  const [, gone] = /"externalId":"(\d+)"/.exec(await people())!;
  const [, kept] = /"id":"(\d+)"/.exec(await ask('GET /moments'))!;
  for (const id of [gone, kept]) {
    const edits = [{ upsert: { text: `Met ${id} in Quill Yard` } }];
    await ask(`PATCH /moments/${id}/transcript`, { edits, expectedTranscriptRevision: 1 });
  }
  expect(await suggested()).toHaveLength(2);
  await ask(`DELETE /moments/${gone}`);
  expect(await suggested()).toEqual([`Met ${kept} in Quill`]);
  expect(await people()).not.toContain(`"externalId":"${gone}"`);
});

test('nobody is asked whose voice it is once they have said who speaks', async () => {
  const speakers = ['speaker-1', 'speaker-2'].map((speakerId, index) => ({
    speakerId,
    displayName: `Speaker ${index + 1}`,
  }));
  const confirm = (...confirmedSpeakerIds: string[]) =>
    client.ask('PATCH /summary/runs/run-1/speaker-map', { speakers, confirmedSpeakerIds });
  const asked = async () =>
    (await client.ask('GET /suggestions?kind=SUGGESTION_KIND_VOICEPRINT')).body.suggestions ?? [];

  await confirm();
  expect(await asked()).toHaveLength(2);
  await confirm('speaker-1');
  expect(await asked()).toMatchObject([
    { voiceprint: { occurrences: [{ speakerId: 'speaker-2' }] } },
  ]);
});
