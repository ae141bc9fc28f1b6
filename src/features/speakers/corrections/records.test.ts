/*
 * Checks the conversion of speaker corrections between the app's records and the protobuf
 * messages, in both directions. One valid request and one valid correction serve as the base, and
 * each test changes single fields to see which defaults are filled in and which gaps are refused.
 */
import { expect, test } from 'vitest';
import { create, fromJson, toJson } from '#schema/runtime.ts';
import {
  CorrectMomentSpeakerRequestSchema,
  MomentSpeakerCorrectionSchema,
} from '#schema/vorlane/voiceprint/v1/speaker_correction_pb.ts';
import {
  buildCorrectMomentSpeakerRequest,
  parseCorrectMomentSpeakerRequest,
  parseMomentSpeakerCorrection,
} from '#models/speakers/corrections.ts';

const request = {
  moment_id: 42,
  speaker_id: 'S2',
  idempotency_key: 'key',
  expected_speaker_map_revision: '7',
  restore_separate_speaker: false,
  new_voiceprint: {
    display_name: 'Guest',
    subject: 'other' as const,
    link_relation_id: '',
    excluded_feature_ids: [],
    force_create: false,
  },
};
const build = (changes = {}) =>
  create(
    CorrectMomentSpeakerRequestSchema,
    buildCorrectMomentSpeakerRequest({ ...request, ...changes }),
  );

// Protobuf JSON writes 64-bit integers as text, so the moment 42 becomes '42'. It also leaves out
// default values, which is why `force_create: false` and the empty link don't appear.
test('converts a request for the service and back', () => {
  expect(toJson(CorrectMomentSpeakerRequestSchema, build())).toEqual({
    momentId: '42',
    speakerId: 'S2',
    newVoiceprint: { displayName: 'Guest', subject: 'SPEAKER_SUBJECT_OTHER' },
    idempotency: { key: 'key' },
    expectedSpeakerMapRevision: '7',
  });
  // The values left out of the JSON must come back as `false`, '' and an empty list.
  expect(parseCorrectMomentSpeakerRequest(build())).toEqual(request);
});

// Just digits pass: an empty text, a sign or a letter makes the builder throw.
test.each(['', '-1', '12a'])('rejects the speaker map revision %j', (revision) => {
  expect(() => build({ expected_speaker_map_revision: revision })).toThrow(
    'Speaker map revision is required',
  );
});

const step = { state: 'SPEAKER_CORRECTION_STEP_STATE_RETRYABLE_FAILURE' };
/**
 * `registration` has no state and is still accepted, whereas an empty `compensation` makes the
 * parser throw.
 */
const correction = {
  correctionId: 'c',
  status: 'MOMENT_SPEAKER_CORRECTION_STATUS_NEEDS_RETRY',
  request: { momentId: '42', existingFeatureId: 'f' },
  identitySync: step,
  enrollment: step,
  priorSampleCleanup: step,
  compensation: step,
  registration: {},
};
const read = (changes: object) =>
  parseMomentSpeakerCorrection(
    fromJson(MomentSpeakerCorrectionSchema, { ...correction, ...changes }),
  );

// Fields that the message lacks get fixed values: the revision of the request becomes '', that of
// the correction '0'.
test('reads a correction from the service', () => {
  expect(read({})).toMatchObject({
    status: 'needs_retry',
    request: { existing_feature_id: 'f', expected_speaker_map_revision: '' },
    enrollment: { state: 'retryable_failure' },
    speaker_map_revision: '0',
    voiceprint: undefined,
    updated_at: '',
  });
});

// The status 99 gets through `fromJson`, because proto3 enums are open, so the parser itself must
// refuse it.
test.each([
  ['Speaker correction is incomplete', { status: 99 }],
  ['Speaker correction is incomplete', { correctionId: '' }],
  ['Speaker correction is incomplete', { request: undefined }],
  ['Speaker correction target is missing', { request: {} }],
  ['Speaker correction step is missing', { compensation: {} }],
])('fails with "%s" for %j', (problem, changes) => {
  expect(() => read(changes)).toThrow(problem);
});
