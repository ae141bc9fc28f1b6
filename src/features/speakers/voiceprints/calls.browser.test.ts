/*
 * Runs the voiceprint calls in a browser against the test service, from registration to deletion.
 * The first two tests use the service's own answers and play the returned clips, while the last
 * two script an answer to check how unexpected content is handled.
 */
import { service } from '#base/testing/service.ts';
import { skipWaits } from '#base/testing/skipWaits.ts';
import { beforeEach, expect, test } from 'vitest';
import { durableJobPollInterval } from '#transport/calls/durableJobs.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { voiceprintApi } from './api.ts';
import type { VoiceprintEnrollmentInput } from './enrollmentInput.ts';

/** One second of a humming sound. */
const pcm = new Uint8Array(
  Int16Array.from({ length: 16_000 }, (_, index) => 8000 * Math.sin(index / 20)).buffer,
);
/**
 * Names neither source nor scene, so that the defaults of `registerVoiceprint` apply.
 */
const recorded: VoiceprintEnrollmentInput = { pcm, sample_rate: 16_000, display_name: 'Agnes' };

/**
 * Resolves with the length in seconds. The metadata is enough for this, so the clip needn't be
 * played aloud. A file that the browser can't decode rejects with the player's error.
 */
async function playedSeconds(url: string): Promise<number> {
  const player = new Audio(url);
  await new Promise((resolve, reject) => {
    player.onloadedmetadata = resolve;
    player.onerror = () => reject(player.error);
  });
  return player.duration;
}

beforeEach(async () => {
  // Changes of voiceprints run as jobs that are polled. Without this, each test would wait for the
  // real interval.
  skipWaits(durableJobPollInterval);
  storeTokens(await service.signIn());
  // The first test expects a list with exactly one voiceprint, so nothing may remain from another
  // test.
  await service.reset();
});

test('creates a voiceprint from a recording, and plays, changes and deletes the voiceprint', async () => {
  const made = await voiceprintApi.registerVoiceprint(recorded);
  expect(made).toMatchObject({ display_name: 'Agnes', registration_outcome: 'created' });
  // The first recorded request is the registration. Its source and scene are the defaults, because
  // the input has none.
  const [request] = await service.requests();
  expect(request!.body).toMatchObject({
    audioSample: {
      encoding: 'pcm_s16le',
      source: 'VOICEPRINT_SAMPLE_SOURCE_LIVE_RECORDING',
      scene: 'VOICEPRINT_SAMPLE_SCENE_DESKTOP',
    },
  });

  const [sample] = made.samples;
  const id = made.feature_id;
  const preview = await voiceprintApi.getVoiceprintSamplePreview(id, sample!.sample_id);
  // 16,000 samples at 16,000 per second make exactly one second.
  expect(await playedSeconds(preview.download_url)).toBe(1);

  // Each change is a request of its own. The answer to the last one must also contain the subject
  // from the first, and the list must then hold this same voiceprint.
  await voiceprintApi.setVoiceprintSubject(id, 'self');
  await voiceprintApi.setVoiceprintRelation(id, '');
  const renamed = await voiceprintApi.setVoiceprintDisplayName(id, 'Agnes B.');
  expect(renamed).toMatchObject({ display_name: 'Agnes B.', subject: 'self' });
  expect(await voiceprintApi.listVoiceprints()).toEqual([renamed]);

  // Resolves only when the job is completed, so the voiceprint must be gone at once.
  await voiceprintApi.deleteVoiceprint(id);
  await expect(voiceprintApi.getVoiceprint(id)).rejects.toMatchObject({
    response: { status: 404 },
  });
});

test('plays the voice of a speaker in a moment, and creates a voiceprint from this voice', async () => {
  const { download_url, duration_ms } = await voiceprintApi.getSpeakerVoicePreview(1, 'speaker-1');
  // The player reports seconds and the service milliseconds, hence the division.
  expect(await playedSeconds(download_url)).toBeGreaterThan(duration_ms / 1000);
  const speaker = { source_kind: 'moment', moment_id: 1, speaker_id: 'speaker-1' } as const;
  const { feature_id, samples } = await voiceprintApi.registerVoiceprint(speaker);
  expect(samples).toMatchObject([{ source: 'moment_speaker', duration_ms }]);
  // Deleting the only sample doesn't delete the voiceprint, which remains with an empty list.
  const left = await voiceprintApi.deleteVoiceprintSample(feature_id, samples[0]!.sample_id);
  expect(left.samples).toEqual([]);
});

test('fails if a job ends with a result of another kind', async () => {
  // The job is completed but carries a `merge` result, whereas a registration needs `register`.
  const job = { jobId: 'j', status: 'DURABLE_JOB_STATUS_COMPLETED', merge: {} };
  await service.script('POST /voiceprint-registration-jobs', { status: 200, body: { job } });
  await expect(voiceprintApi.registerVoiceprint(recorded)).rejects.toThrow(
    'Voiceprint registration completed without a registration result',
  );
});

test('leaves out voiceprints with an unknown status', async () => {
  // Only 'a' may remain: 'b' is pending, and 99 is a number that the client has no name for.
  const voiceprints = [
    { featureId: 'a', status: 'VOICEPRINT_STATUS_ACTIVE' },
    { featureId: 'b', status: 'VOICEPRINT_STATUS_PENDING' },
    { featureId: 'c', status: 99 },
  ];
  await service.script('GET /voiceprints', { status: 200, body: { voiceprints } });
  expect(await voiceprintApi.listVoiceprints()).toMatchObject([{ feature_id: 'a' }]);
});
