/*
 * Checks how a registration result from the service is turned into the app's own model: which gaps
 * and unknown values are tolerated, and which make the whole response invalid.
 */
import { expect, test } from 'vitest';
import { fromJson } from '#schema/runtime.ts';
import { VoiceprintRegistrationResultSchema } from '#schema/vorlane/voiceprint/v1/registration_pb.ts';
import { parseVoiceprintRegistrationResult } from '#models/speakers/voiceprintRegistration.ts';

/**
 * Both arguments are spread last, so a test can override a default, or remove the voiceprint by
 * passing `undefined`.
 */
const read = (voiceprint: object, result: object = {}) =>
  parseVoiceprintRegistrationResult(
    fromJson(VoiceprintRegistrationResultSchema, {
      voiceprint: { featureId: 'f', status: 'VOICEPRINT_STATUS_PENDING', ...voiceprint },
      ...result,
    }),
  );
const history = { reconciliationId: 'h', featureId: 'f' };

test('reads a voiceprint, and distinguishes 0 from a missing value', () => {
  // The second sample has a scene number that the schema doesn't know and no duration. It is still
  // read, with "unspecified" and `undefined` instead of 0.
  const samples = [
    { source: 'VOICEPRINT_SAMPLE_SOURCE_SESSION_SPEAKER', durationMs: '0' },
    { scene: 77 },
  ];
  expect(read({ contentRevision: '0', samples })).toMatchObject({
    status: 'pending',
    registration_outcome: 'created',
    content_revision: '0',
    matching_sample_count: undefined,
    samples: [
      { source: 'moment_speaker', duration_ms: 0 },
      { source: 'unspecified', scene: 'unspecified', duration_ms: undefined },
    ],
  });
});

// 9007199254740992 is 2 to the power of 53, one more than the largest safe integer in JavaScript.
test.each<[string, object, object?]>([
  ['feature_id is required', { featureId: '' }],
  ['unsupported voiceprint status 0', { status: 0 }],
  [
    'voiceprint sample duration_ms 9007199254740992',
    { samples: [{ durationMs: '9007199254740992' }] },
  ],
  ['incomplete voiceprint history reconciliation', {}, { historyReconciliation: history }],
  ['voiceprint is required', {}, { voiceprint: undefined }],
])('fails with "%s"', (problem, voiceprint, result) => {
  expect(() => read(voiceprint, result)).toThrow(`Invalid API response: ${problem}`);
});
