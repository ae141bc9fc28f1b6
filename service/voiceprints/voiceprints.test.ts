/*
 * Tests voiceprints through requests to a running service: naming a speaker, registering samples
 * and merging. All tests share one client and its stored data, so voiceprints made by one are
 * still there for the next. The first test compares the whole list and must therefore run before
 * the others register anything.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestClient } from '../testClient.ts';

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.stop());

test('moves a speaker’s sample to the voiceprint that the user has named last', async () => {
  const { moments } = (await client.ask('GET /moments')).body as { moments: { id: string }[] };
  const say = async (displayName: string) => {
    const correction = { speakerId: 'speaker-1', newVoiceprint: { displayName } };
    return client.ask(`POST /moments/${moments.at(-1)!.id}/speaker-corrections`, correction);
  };
  await say('Anna');
  const { body } = await say('Ben');
  // The second correction has to take the sample away from the first voiceprint, which is why a
  // completed cleanup is expected.
  expect(body).toMatchObject({
    priorSampleCleanup: { state: 'SPEAKER_CORRECTION_STEP_STATE_COMPLETED' },
  });
  const { voiceprints } = (await client.ask('GET /voiceprints')).body;
  // The list must have exactly these two entries, and the second exactly one sample.
  expect(voiceprints).toMatchObject([
    { displayName: 'Anna' },
    { displayName: 'Ben', samples: [{}] },
  ]);
  // A field without entries is left out of the JSON, so the missing property shows that no sample
  // remains.
  expect((voiceprints as object[])[0]).not.toHaveProperty('samples');
});

/** Registers a sample of a voice. */
async function register(about: object) {
  const voice = { audioSample: { sampleRate: 16_000 }, ...about };
  const { job } = (await client.ask('POST /voiceprint-registration-jobs', voice)).body;
  const { jobId } = job as { jobId: string };
  // One request after the registration is enough here: the job must already have its result by
  // then.
  const done = (await client.ask(`GET /voiceprint-mutation-jobs/${jobId}`)).body;
  return done.register as {
    voiceprint: { featureId: string; contentRevision: string };
    outcome: string;
  };
}

test('adds a sample to the chosen voiceprint, without changing its name', async () => {
  const { voiceprint, outcome } = await register({ displayName: 'Dora' });
  expect(outcome).toBe('VOICEPRINT_REGISTRATION_OUTCOME_CREATED');
  const mergeIntoFeatureId = voiceprint.featureId;
  // The second name must be ignored. The count goes from 1 to 2, and the history search must
  // report the count after the merge.
  expect(await register({ displayName: 'Another name', mergeIntoFeatureId })).toMatchObject({
    voiceprint: { featureId: mergeIntoFeatureId, displayName: 'Dora', sampleCount: 2 },
    outcome: 'VOICEPRINT_REGISTRATION_OUTCOME_MERGED',
    historyReconciliation: { featureId: mergeIntoFeatureId, sampleCount: 2 },
  });
});

test('keeps the linked person when two voiceprints are merged', async () => {
  const { relationId: linkRelationId } = (
    await client.ask('POST /profile/relations', { personName: 'Cem' })
  ).body;
  const { voiceprint: target } = await register({ displayName: 'Cem at the mill' });
  const { voiceprint: source } = await register({ displayName: 'Cem', linkRelationId });
  await client.ask('POST /voiceprint-merge-jobs', {
    sourceFeatureId: source.featureId,
    targetFeatureId: target.featureId,
    expectedSourceContentRevision: source.contentRevision,
    expectedTargetContentRevision: target.contentRevision,
  });
  // The target had no linked person, so the link can only come from the source. The count of 2 is
  // one sample from each.
  const { voiceprint } = (await client.ask(`GET /voiceprints/${target.featureId}`)).body;
  expect(voiceprint).toMatchObject({ linkedRelationId: linkRelationId, sampleCount: 2 });
});
