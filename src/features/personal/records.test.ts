/*
 * Tests how service messages become the app's records, and how schedule changes reach their
 * listeners. The mapping tests build a Protobuf message from JSON, so enums are given as numbers
 * and missing fields take their Protobuf defaults. Tables of cases show which gaps get a fallback
 * and which make the mapper throw. The last test covers publishing across the end of a session.
 */
import { expect, test, vi } from 'vitest';
import { fromJson } from '#schema/runtime.ts';
import { SourceAnchorSchema } from '#schema/vorlane/profile/v1/chat_reference_pb.ts';
import { UserScheduleEventSchema } from '#schema/vorlane/profile/v1/schedule_pb.ts';
import { SuggestionSchema } from '#schema/vorlane/profile/v1/suggestion_pb.ts';
import { UserTodoSchema } from '#schema/vorlane/profile/v1/todo_pb.ts';
import { currentSessionGeneration, resetSession } from '#transport/session/generation.ts';
import { mapScheduleEvent } from '#features/schedules/schedule.ts';
import {
  publishScheduleChange,
  subscribeScheduleChanges,
} from '#features/schedules/scheduleChanges.ts';
import { mapSuggestionSourceAnchor } from '#models/evidence/sourceAnchor.ts';
import { mapSuggestion } from './suggestions/suggestion.ts';
import { mapTodo } from './todos/todo.ts';

/**
 * Supplies a valid ID and kind, which a case can override through `json` to make the suggestion
 * invalid.
 */
const suggest = (json: object) =>
  mapSuggestion(fromJson(SuggestionSchema, { suggestionId: 's1', kind: 1, ...json }));

const voice = { momentId: '3', speakerId: 'a', speakingMs: '5' };

// The expected records name just the fields that matter to a case. Unknown numbers get a fallback
// instead of an error: role type 99 becomes "unspecified" and keeps its custom type, and evidence
// source 9 becomes "unknown". Of the producers 0, 1 and 2, the 0 is dropped. A hotword without
// sources takes them from its producers, so producer 2 gives "transcript".
test.each([
  [{}, { action: 'create', resolution_reason: undefined }],
  [
    { action: 2, resolutionReason: 1 },
    { action: 'merge_into_resource', resolution_reason: 'alias' },
  ],
  [{ todo: {} }, { todo: { title: '' } }],
  [
    { hotword: { phrase: 'x', sources: [0] }, producers: [0, 1, 2] },
    { hotword: { phrase: 'x', sources: ['knowledge_graph'] }, producers: ['kg', 'summary'] },
  ],
  [{ hotword: { phrase: 'x' }, producers: [2] }, { hotword: { sources: ['transcript'] } }],
  [
    { relation: { personName: 'Ann', roles: [{ type: 99, customType: 'pen friend' }] } },
    { relation: { roles: [{ type: 'unspecified', custom_type: 'pen friend' }] } },
  ],
  [
    { evidence: [{ source: 9 }, { source: 2 }] },
    { evidence: [{ source: 'unknown' }, { source: 'vorlane_moment' }] },
  ],
  [
    { voiceprint: { occurrences: [voice] } },
    {
      voiceprint: {
        speaker_subject: 'unspecified',
        occurrences: [{ moment_id: 3, speaking_ms: 5 }],
      },
    },
  ],
])('reads a suggestion: %j', (json, record) => {
  expect(suggest(json)).toMatchObject(record);
});

// A kind that is missing or unknown rejects the suggestion, unlike the unknown numbers above. One
// incomplete voice occurrence is enough to reject all of it, even beside a complete one.
test.each([
  [{ suggestionId: '' }, 'suggestion is required'],
  [{ kind: 0 }, 'suggestion is required'],
  [{ kind: 99 }, 'suggestion is required'],
  [{ voiceprint: {} }, 'voiceprint occurrences are required'],
  [
    { voiceprint: { occurrences: [voice, { momentId: '3' }] } },
    'moment_id/speaker_id are required',
  ],
])('rejects an incomplete suggestion: %j', (json, problem) => {
  expect(() => suggest(json)).toThrow(problem);
});

// An incomplete position gives undefined rather than an error. A transcript needs both its
// revision and its segments, whereas for content the asset IDs are enough without any source IDs.
test.each([
  [{ chatTurn: { sessionId: 's' } }, undefined],
  [{ momentTranscript: { segmentIds: ['a'] } }, undefined],
  [{ momentTranscript: { transcriptRevision: 2 } }, undefined],
  [
    { momentTranscript: { transcriptRevision: 2, segmentIds: ['a'] } },
    { kind: 'moment_transcript', transcript_revision: 2, segment_ids: ['a'] },
  ],
  [{ momentContent: {} }, undefined],
  [
    { momentContent: { assetIds: [4] } },
    { kind: 'moment_content', source_ids: [], asset_ids: [4] },
  ],
])('reads the source position of a quote: %j', (json, anchor) => {
  expect(mapSuggestionSourceAnchor(fromJson(SourceAnchorSchema, json))).toEqual(anchor);
});

// Statuses other than 3 in these cases are read as pending. The moment ID 9007199254740993 is one
// more than 2 to the power of 53, which a JavaScript number can't hold exactly, so it has to stay
// a string.
test.each([
  [{}, { status: 'pending', origin: 'user_created', title: '', source_moment_id: undefined }],
  [{ status: 2 }, { status: 'pending' }],
  [
    { status: 3, origin: 3, sourceMomentId: '9007199254740993' },
    { status: 'completed', origin: 'kg_inferred', source_moment_id: '9007199254740993' },
  ],
  [{ status: 4 }, { status: 'pending' }],
])('reads a todo: %j', (json, record) => {
  expect(mapTodo(fromJson(UserTodoSchema, { todoId: 't', ...json }))).toMatchObject(record);
});

const time = '2026-03-05T09:00:00Z';
/**
 * A complete appointment, from which the cases below take or replace one part at a time.
 */
const event = { scheduleId: 'e', content: { startAt: time }, status: 1, origin: 2 };
const schedule = (json: object) =>
  mapScheduleEvent(fromJson(UserScheduleEventSchema, { ...event, ...json }));

test('reads an appointment', () => {
  const reminders = [{ reminderId: 'r', remindAt: time, status: 2 }];
  // The start time comes back in the form of `toISOString`, with milliseconds, although it was
  // sent without them.
  expect(schedule({ reminders })).toMatchObject({
    content: { start_at: '2026-03-05T09:00:00.000Z', notes: undefined },
    reminders: [{ status: 'delivered', occurrence_id: undefined }],
    source_moment_id: undefined,
  });
});

test.each([
  [{ content: undefined }, 'schedule event is required'],
  [{ status: 0 }, 'schedule event is required'],
  [{ origin: 0 }, 'schedule event is required'],
  [{ content: {} }, 'schedule start_at is required'],
  [{ reminders: [{ reminderId: 'r', remindAt: time }] }, 'schedule reminder is required'],
])('rejects an incomplete appointment: %j', (json, problem) => {
  expect(() => schedule(json)).toThrow(problem);
});

test('notifies all listeners of a schedule change even if one throws, and none after the session has ended', () => {
  // Keeps the failing listener's error out of the test output.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const listener = vi.fn();
  // Subscribed first, so its error comes before the other listener's turn if they are called in
  // order.
  const failing = subscribeScheduleChanges(() => {
    throw new Error('no');
  });
  const unsubscribe = subscribeScheduleChanges(listener);
  const generation = currentSessionGeneration();
  publishScheduleChange({ type: 'invalidate' }, generation);
  resetSession();
  // Carries the generation from before the reset, so this change belongs to the ended session and
  // is not delivered.
  publishScheduleChange({ type: 'invalidate' }, generation);
  expect(listener).toHaveBeenCalledOnce();
  failing();
  unsubscribe();
  // This generation is current, so the count stays at one because of the unsubscribing and not
  // because of an ended session.
  publishScheduleChange({ type: 'invalidate' }, currentSessionGeneration());
  expect(listener).toHaveBeenCalledOnce();
});
