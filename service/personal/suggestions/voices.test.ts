/*
 * Checks over HTTP that confirming a speaker removes the open question about that speaker's voice
 * and leaves the other one.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestClient } from '../../testClient.ts';

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.stop());

test('nobody is asked whose voice it is once they have said who speaks', async () => {
  const speakers = ['speaker-1', 'speaker-2'].map((speakerId, index) => ({
    speakerId,
    displayName: `Speaker ${index + 1}`,
  }));
  const confirm = (...confirmedSpeakerIds: string[]) =>
    client.ask('PATCH /summary/runs/run-1/speaker-map', { speakers, confirmedSpeakerIds });
  const asked = async () =>
    (await client.ask('GET /suggestions?kind=SUGGESTION_KIND_VOICEPRINT')).body.suggestions ?? [];

  // Sending the speakers with an empty list of confirmed ids leaves both questions open, which
  // gives the later check its starting point.
  await confirm();
  expect(await asked()).toHaveLength(2);
  await confirm('speaker-1');
  expect(await asked()).toMatchObject([
    { voiceprint: { occurrences: [{ speakerId: 'speaker-2' }] } },
  ]);
});
