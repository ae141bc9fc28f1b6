/*
 * Checks how the mappers of the profile feature deal with incomplete replies. The JSON first goes
 * through `fromJson` with the real schema, so fields that are left out reach the mapper as
 * protobuf defaults, as they would from the service. Some gaps are filled with a default, some
 * items are left out and others reject the reply. The rejected cases mostly lack one thing, and
 * the expected text shows which check has caught it.
 */
import { expect, test } from 'vitest';
import { fromJson } from '#schema/runtime.ts';
import { ApplyProfileFeedbackResponseSchema } from '#schema/vorlane/profile/v1/feedback_pb.ts';
import { ProfileOnboardingStateSchema } from '#schema/vorlane/profile/v1/onboarding_pb.ts';
import { ProfilePersonalityAssessmentSchema } from '#schema/vorlane/profile/v1/personality_assessment_pb.ts';
import { GetProfileResponseSchema } from '#schema/vorlane/profile/v1/profile_pb.ts';
import { GetRecentInsightsResponseSchema } from '#schema/vorlane/profile/v1/recent_insight_pb.ts';
import { ProfileRelationEdgeSchema } from '#schema/vorlane/profile/v1/relation_edge_pb.ts';
import { GetTemporalRecallResponseSchema } from '#schema/vorlane/profile/v1/temporal_recall_pb.ts';
import { GetWeeklyInsightsResponseSchema } from '#schema/vorlane/profile/v1/weekly_insight_pb.ts';
import { mapProfileFeedbackOutcome } from './itemFeedback.ts';
import { mapPersonalityAssessment } from './persona/personalityAssessment.ts';
import { mapProfileOnboarding } from './persona/personaOnboarding.ts';
import { mapProfile } from './profile.ts';
import { mapRecentInsights } from './recentInsight.ts';
import { mapProfileRelationEdge } from '#models/people/relationEdge.ts';
import { mapTemporalRecall } from './temporalRecall.ts';
import { mapWeeklyInsights } from './weeklyInsight.ts';

test('reads the goals and people of a profile that is otherwise empty', () => {
  // There is no `profile` in this reply, only its neighbours. The first person has no role and the
  // second has one of their own wording.
  const reply = {
    profileEtag: '3',
    goals: [{ goalId: 'g' }],
    relations: [
      { relationId: 'r', personName: 'Ann' },
      { relationId: 's', roles: [{ type: 7, customType: 'neighbour' }] },
    ],
  };
  // Counts and lists get empty defaults, but an unknown status stays undefined and is not replaced
  // by a guess.
  expect(mapProfile(fromJson(GetProfileResponseSchema, reply))).toMatchObject({
    fact_count: 0,
    thoughts: [],
    recent_attention: undefined,
    goals: [{ title: '', kind: 'unspecified', status: undefined, progress_target: undefined }],
    relations: [{ type: 'unspecified' }, { type: 'other', custom_type: 'neighbour' }],
  });
});

// The rows go deeper step by step. A topic name of a single space counts as missing; with a real
// name, the check of the terms is reached.
test.each([
  [{ goals: [{}] }, 'goal_id is required'],
  [{ relations: [{}] }, 'relation_id is required'],
  [{ profile: { recentAttention: { topics: [{ topic: 1, name: ' ' }] } } }, 'missing topic/name'],
  [
    { profile: { recentAttention: { topics: [{ topic: 1, name: 'Work', terms: [{}] }] } } },
    'missing term/weight',
  ],
])('rejects an incomplete profile: %j', (json, problem) => {
  expect(() => mapProfile(fromJson(GetProfileResponseSchema, json))).toThrow(problem);
});

/**
 * The end lies before the start. The expected duration is 0, not -4.
 */
const item = { scope: 1, playback: { momentId: '3', startMs: 9, endMs: 5 } };

// A refresh without a delay waits 1 second, and 1500 ms are rounded up to 2. A reply that is ready
// has no wait, even if a delay was sent. In the last row the empty memory is left out, and the one
// that remains makes the state "ready".
test.each([
  [{ state: 1 }, { state: 'refreshing', retry_after_seconds: 1 }],
  [{ state: 1, retryDelay: { milliseconds: 1500 } }, { retry_after_seconds: 2 }],
  [
    { state: 2, retryDelay: { milliseconds: 1500 } },
    { state: 'ready', retry_after_seconds: 0 },
  ],
  [{}, { state: 'empty', yearly: [] }],
  [
    { yearly: [item, {}] },
    { state: 'ready', yearly: [{ scope: 'last_year', playback: { duration_ms: 0 } }] },
  ],
])('reads memories of earlier days: %j', (recall, record) => {
  expect(mapTemporalRecall(fromJson(GetTemporalRecallResponseSchema, { recall }))).toMatchObject(
    record,
  );
});

// The second row has a version, so it passes the check at which the first one fails and gets as
// far as the conversation function. The third has an attribution but no origin.
test.each([
  [{ metricEvidence: [{ kind: 1, unit: 1 }] }, 'metric evidence is incomplete'],
  [
    { metricEvidence: [{ kind: 9, unit: 1, metricVersion: '1' }] },
    'conversation function 0 is required',
  ],
  [{ evidence: [{ attribution: 1 }] }, 'recent insight evidence is incomplete'],
])('rejects an insight with incomplete evidence: %j', (insight, problem) => {
  const reply = fromJson(GetRecentInsightsResponseSchema, { collection: { insights: [insight] } });
  expect(() => mapRecentInsights(reply)).toThrow(problem);
});

/**
 * The least that a weekly reply needs to get past the first check, so that the rows below can test
 * the cards.
 */
const week = { capabilities: { available: true } };

// Each row fills the gap of the row before: first the capabilities, then the insight, its type and
// the source of its evidence.
test.each([
  [{}, 'capabilities are required'],
  [{ ...week, cards: [{}] }, 'is required'],
  [{ ...week, cards: [{ insight: {} }] }, 'type is required'],
  [{ ...week, cards: [{ insight: { type: 1, evidence: [{}] } }] }, 'evidence source is required'],
])('rejects incomplete weekly insights: %j', (json, problem) => {
  const reply = fromJson(GetWeeklyInsightsResponseSchema, json);
  // The beginning is the same for all rows, so "is required" stands for "weekly insight is
  // required".
  expect(() => mapWeeklyInsights(reply)).toThrow(`Invalid API response: weekly insight ${problem}`);
});

// The second person may be given by id or by name, and the record says which. Without either, or
// without an edge id, the same error is thrown.
test.each<[object, object | undefined]>([
  [
    { edgeId: 'e', toRelationId: 'r' },
    { kind: 'relation', relation_id: 'r' },
  ],
  [
    { edgeId: 'e', toPersonName: 'Bob' },
    { kind: 'person', person_name: 'Bob' },
  ],
  [{ edgeId: 'e' }, undefined],
  [{ toPersonName: 'Bob' }, undefined],
])('reads an edge only if it has an id and names the second person: %j', (json, to) => {
  // Wrapped in a function because `toThrow` has to make the call itself to catch the error.
  const read = () => mapProfileRelationEdge(fromJson(ProfileRelationEdgeSchema, json));
  if (to) expect(read()).toMatchObject({ to, origin: 'user_created' });
  else expect(read).toThrow('profile relation edge is required');
});

test('leaves out feedback results with an unknown type or status', () => {
  // "b" has an unknown type and "c" has no status. Both are left out without an error, while "a"
  // and "d" are kept in their order.
  const results = [
    { feedbackId: 'a', itemType: 1, status: 4, error: { code: 'X' } },
    { feedbackId: 'b', itemType: 9, status: 1 },
    { feedbackId: 'c', itemType: 2 },
    { feedbackId: 'd', itemType: 2, status: 1 },
  ];
  const outcome = mapProfileFeedbackOutcome(
    fromJson(ApplyProfileFeedbackResponseSchema, { results }),
  );
  // Arrays have to match in length too, so this also proves that the other two are gone.
  expect(outcome.results).toMatchObject([
    { feedback_id: 'a', item_type: 'thought', status: 'stale', error: { code: 'X' } },
    { feedback_id: 'd', item_type: 'fact', status: 'applied', error: undefined },
  ]);
});

const question = { prompt: 'Alone or together?', leftLabel: 'Alone', rightLabel: 'Together' };
const scale = { minValue: 1, maxValue: 7, defaultValue: 4 };

// The status decides what else is required: 2 needs a step and 3 a complete personality. Questions
// need a scale, which is checked before their texts: the fourth row has good questions and no
// scale, the fifth the reverse.
test.each([
  [{}, 'onboarding status is required'],
  [{ status: 2 }, 'onboarding step is required'],
  [{ status: 3, personality: {} }, 'missing personality/starting_point'],
  [{ status: 1, step: 1, questions: [question] }, 'scale is required with questions'],
  [{ status: 1, step: 1, questions: [{}], scale }, 'missing prompt/labels'],
])('rejects an incomplete questionnaire: %j', (json, problem) => {
  expect(() => mapProfileOnboarding(fromJson(ProfileOnboardingStateSchema, json))).toThrow(problem);
});

/**
 * A complete assessment that the test below spoils in one place at a time. The questions are out
 * of order on purpose, with 5 first.
 */
const assessment = {
  questions: [5, 1, 2, 3, 4].map((index) => ({ ...question, index })),
  scale,
  personality: {
    code: 'ABCDE',
    title: 'Owl',
    sentence: 'Sees',
    imageKey: 'owl',
    tags: ['a', 'b', 'c', 'd'],
  },
  revision: '4',
  updatedAt: '2026-03-05T09:00:00Z',
  questionnaireVersion: '1',
};
/**
 * Returns a function, so that `toThrow` can call it. Changes replace whole fields, which is why a
 * changed scale has to repeat its other values.
 */
const assess = (changes: object) => () =>
  mapPersonalityAssessment(
    fromJson(ProfilePersonalityAssessmentSchema, { ...assessment, ...changes }),
  );

test('rejects an incomplete personality assessment', () => {
  const { questions, revision } = assess({})();
  // The mapper sorts the questions by index, whatever order they came in.
  expect(questions.map(({ index }) => index)).toEqual([1, 2, 3, 4, 5]);
  expect(revision).toBe('4');
  // Drops the first entry, which is question 5, so only four of the five are left.
  expect(assess({ questions: assessment.questions.slice(1) })).toThrow('questionnaire required');
  // 8 lies above the maximum of 7, so a scale can be rejected even if all its values are present.
  expect(assess({ scale: { ...scale, defaultValue: 8 } })).toThrow('scale required');
  expect(assess({ personality: { ...assessment.personality, title: '' } })).toThrow(
    'saved personality required',
  );
  // A revision of 0 is treated as no revision at all.
  expect(assess({ revision: '0' })).toThrow('personality version required');
});
