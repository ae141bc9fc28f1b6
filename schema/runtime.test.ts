/*
 * Pins down how the wrappers around the protobuf library read, write, compare, copy and describe
 * messages. The cases cover lenient and strict reading, nulls, 64-bit integers, key order and the
 * binary form. Several tests share one segment, so a test must not change it, or later ones would
 * compare with something else.
 */
import { StructSchema } from '@bufbuild/protobuf/wkt';
import { expect, test } from 'vitest';
import { VoiceprintResolutionSchema } from '#schema/agent/summary/v1/speaker_pb.ts';
import {
  TranscriptEditSchema,
  TranscriptSegmentOrigin,
  TranscriptSegmentSchema,
} from '#schema/agent/summary/v1/transcript_pb.ts';
import { ErrorDetailSchema } from '#schema/common/v1/error_pb.ts';
import { CreateMomentRequestSchema } from '#schema/vorlane/moment/v1/requests_pb.ts';
import {
  clone,
  create,
  equals,
  fromBinary,
  fromJson,
  messageTypeInfo,
  toBinary,
  toJson,
} from './runtime.ts';

/**
 * 2^53 + 1 is the first positive integer that a JavaScript number can't hold. A reader that went
 * through Number would get 9007199254740992 and fail the comparison.
 */
const segment = create(TranscriptSegmentSchema, { segmentId: 's1', startMs: 2n ** 53n + 1n });

test.each([
  ['snake_case keys', { segment_id: 's1', start_ms: '9007199254740993' }],
  ['lowerCamelCase keys', { segmentId: 's1', startMs: '9007199254740993' }],
  ['JSON text', '{"segmentId":"s1","startMs":"9007199254740993"}'],
  ['keys of a newer service', { segmentId: 's1', startMs: '9007199254740993', mood: { calm: 1 } }],
  [
    'enum names of a newer service',
    { ...toJson(TranscriptSegmentSchema, segment), origin: 'DREAMT' },
  ],
  ['nulls', { ...toJson(TranscriptSegmentSchema, segment), speaker: null, translations: [null] }],
])('reads %s leniently', (_, json) => {
  const read = fromJson(TranscriptSegmentSchema, json, { lenient: true });
  expect(read).toEqual(segment);
  // In the DREAMT case the unknown name is skipped, which leaves the member at its default.
  expect(read.origin).toBe(TranscriptSegmentOrigin.UNSPECIFIED);
});

test('a text that ends within an emoji is read and written', () => {
  const read = fromJson(TranscriptSegmentSchema, { text: 'Hi \ud83d' });
  expect(toJson(TranscriptSegmentSchema, read)).toEqual({ text: 'Hi \ud83d' });
  // Half a surrogate pair survives in a JavaScript string, but UTF-8 has no form for it, so the
  // encoder writes U+FFFD in its place.
  expect(fromBinary(TranscriptSegmentSchema, toBinary(TranscriptSegmentSchema, read)).text).toBe(
    'Hi \ufffd',
  );
});

test.each([
  ['a misspelt key', { segmentID: 's1' }],
  ['a misspelt key without a value', { segmentID: null }],
  ['an unknown enum name', { origin: 'DREAMT' }],
  ['a list', []],
  ['nothing', null],
])('refuses %s in what the client is about to send', (_, json) => {
  // Nulls are dropped only for keys that the message has. The misspelt key with a null therefore
  // stays, and the library refuses it like any other unknown key.
  expect(() => fromJson(TranscriptSegmentSchema, json)).toThrow('TranscriptSegment');
});

test('a null beside the chosen member of a group does not count as chosen', () => {
  // `withoutNulls` removes `matched` before the library reads the JSON, so one member of the group
  // is left.
  const json = { matched: null, discovered: { featureId: 'f1' } };
  expect(fromJson(VoiceprintResolutionSchema, json).outcome.case).toBe('discovered');
});

test('free-form JSON keeps its nulls', () => {
  // In a Struct, null is a value of its own, so `withoutNulls` returns such JSON untouched, at any
  // depth.
  const json = { list: [null, { deep: null }] };
  expect(toJson(StructSchema, fromJson(StructSchema, json))).toEqual(json);
});

test('writes what is set, and only that', () => {
  // This member tracks whether it was set, so a zero that was set is written. It is a string
  // because protobuf writes 64-bit integers that way in JSON.
  const zero = create(TranscriptSegmentSchema, { durationMs: 0n });
  expect(toJson(TranscriptSegmentSchema, zero)).toEqual({ durationMs: '0' });
  expect(toJson(TranscriptSegmentSchema, create(TranscriptSegmentSchema))).toEqual({});

  const edit = create(TranscriptEditSchema, { change: { case: 'upsert', value: segment } });
  edit.change = { case: 'deleteSegmentId', value: 's1' };
  expect(toJson(TranscriptEditSchema, edit)).toEqual({ deleteSegmentId: 's1' });
});

test('writes members in the order in which the message declares them', () => {
  // The library would sort the keys by field number; `inDeclaredOrder` puts them back in the order
  // of the declaration.
  const request = create(CreateMomentRequestSchema, { timeZone: 'Asia/Tokyo', idempotency: {} });
  expect(Object.keys(toJson(CreateMomentRequestSchema, request))).toEqual([
    'idempotency',
    'timeZone',
  ]);
});

test('writes field names and defaults on request', () => {
  const detail = create(ErrorDetailSchema, { traceId: 't1', retry: {} });
  expect(toJson(ErrorDetailSchema, detail, { fieldNames: true })).toEqual({
    trace_id: 't1',
    retry: {},
  });
  // Defaults are filled in within nested messages too, which is why `retryable` appears here but
  // not above.
  expect(toJson(ErrorDetailSchema, detail, { defaults: true })).toMatchObject({
    category: 'ERROR_CATEGORY_UNSPECIFIED',
    retry: { retryable: false },
  });
});

test('plain numbers in 64-bit members equal what the service sends', () => {
  const members = { change: { case: 'upsert', value: { startMs: 5, durationMs: 7 } } };
  // The cast gets past the types, which want bigints. `create` turns 5 into 5n, also inside the
  // chosen member of a oneof.
  const edit = create(TranscriptEditSchema, members as never);
  const sent = { upsert: { startMs: '5', durationMs: '7' } };
  expect(equals(TranscriptEditSchema, edit, fromJson(TranscriptEditSchema, sent))).toBe(true);
});

test('a frame there and back; a copy of its own', () => {
  const read = fromBinary(TranscriptSegmentSchema, toBinary(TranscriptSegmentSchema, segment));
  expect(equals(TranscriptSegmentSchema, read, segment)).toBe(true);
  const copy = clone(TranscriptSegmentSchema, segment);
  // The new item comes from a whole segment so that it is a real message. If the copy shared its
  // list with the original, both would grow and still be equal.
  copy.translations.push(
    ...create(TranscriptSegmentSchema, { translations: [{ text: 'hi' }] }).translations,
  );
  expect(equals(TranscriptSegmentSchema, copy, segment)).toBe(false);
});

test('tells what a message is made of', () => {
  const info = messageTypeInfo(TranscriptSegmentSchema);
  expect(info.typeName).toBe('agent.summary.v1.TranscriptSegment');
  expect(info.fields.map((field) => field.name).slice(0, 3)).toEqual([
    'segment_id',
    'text',
    'start_ms',
  ]);
  // For a list, `kind` describes the items, and `repeated` tells that there are several.
  expect(info.field('translations')).toMatchObject({
    number: 9,
    kind: 'message',
    repeated: true,
  });
  expect(info.field('origin')?.enum?.values[0]).toEqual({
    number: 0,
    name: 'TRANSCRIPT_SEGMENT_ORIGIN_UNSPECIFIED',
  });
});
