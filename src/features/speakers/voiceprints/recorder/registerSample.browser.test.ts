/*
 * Checks against the test service that a new sample takes the place of the user's old ones, and
 * that repeating the whole registration does no harm.
 */
import { service } from '#base/testing/service.ts';
import { skipWaits } from '#base/testing/skipWaits.ts';
import { expect, test } from 'vitest';
import { durableJobPollInterval } from '#transport/calls/durableJobs.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { voiceprintApi } from '../api.ts';
import { registerSample, samplesToReplace } from './registerSample.ts';

test("replaces the user's old samples with the new sample, even if some are already deleted", async () => {
  skipWaits(durableJobPollInterval);
  storeTokens(await service.signIn());
  const speaker = { source_kind: 'moment', moment_id: 1, speaker_id: 'speaker-1' } as const;
  const { feature_id } = await voiceprintApi.registerVoiceprint(speaker);
  // The new voiceprint isn't marked as the user's own yet, so its samples can't be replaced.
  await expect(samplesToReplace(feature_id)).rejects.toThrow('Your earlier voiceprint has changed');
  await voiceprintApi.setVoiceprintSubject(feature_id, 'self');

  const old = await samplesToReplace(feature_id);
  const input = { ...speaker, merge_into_feature_id: feature_id, idempotency_key: 'new' };
  // No sample has the id "gone". Its deletion fails as not found, which must not keep the
  // remaining old samples from being deleted.
  const { samples } = await registerSample(input, ['gone', ...old]);
  expect(samples).toHaveLength(1);
  expect(old).not.toContain(samples[0]!.sample_id);
  // Retry as if the first response had been lost.
  expect((await registerSample(input, old)).samples).toEqual(samples);
});
