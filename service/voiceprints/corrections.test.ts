/*
 * Corrects the same speaker twice through the API and checks that the voice moves from the first
 * new voiceprint to the second.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestClient } from '../testClient.ts';

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.stop());

test('a voice is known by the last name that the user has given it, and by no other', async () => {
  const { moments } = (await client.ask('GET /moments')).body as { moments: { id: string }[] };
  const say = async (displayName: string) => {
    const correction = { speakerId: 'speaker-1', newVoiceprint: { displayName } };
    return client.ask(`POST /moments/${moments.at(-1)!.id}/speaker-corrections`, correction);
  };
  await say('Anna');
  const { body } = await say('Ben');
  // The second correction found a sample to remove, otherwise the state would be `NOT_REQUIRED`.
  expect(body).toMatchObject({
    priorSampleCleanup: { state: 'SPEAKER_CORRECTION_STEP_STATE_COMPLETED' },
  });
  const { voiceprints } = (await client.ask('GET /voiceprints')).body;
  expect(voiceprints).toMatchObject([
    { displayName: 'Anna' },
    { displayName: 'Ben', samples: [{}] },
  ]);
  // An empty list is left out of the JSON, so the missing property means that Anna has no samples
  // left.
  expect((voiceprints as object[])[0]).not.toHaveProperty('samples');
});
