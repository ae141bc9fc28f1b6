/*
 * Checks how messages of the service become records, above all where fields are unknown, absent or
 * malformed. Each test builds its message with fromJson and passes it to a parser; the test of
 * expiring URLs also fixes the clock.
 */
import { expect, test, vi } from 'vitest';
import { ArtifactContentSchema } from '#schema/agent/summary/v1/artifact_pb.ts';
import { TranscriptSegmentSchema } from '#schema/agent/summary/v1/transcript_pb.ts';
import { fromJson } from '#schema/runtime.ts';
import { MomentAssetMessageSchema } from '#schema/vorlane/moment/v1/asset_pb.ts';
import { MomentMessageSchema } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { parseTranscriptSegment } from '#models/transcripts/editableTranscript.ts';
import { isRecordingUrlExpiring } from './isRecordingUrlExpiring.ts';
import { parseMoment, parseMomentAsset } from './moment.ts';
import { parseTranscriptArtifact } from '#models/transcripts/transcriptArtifact.ts';

// The number 99 has no word in either enum, so the defaults apply. toEqual ignores undefined
// properties, which is why the optional fields aren't listed.
test('reads a moment with an unknown type and status as a new note', () => {
  const moment = fromJson(MomentMessageSchema, { id: '1', type: 99, status: 99, knowledge: {} });
  expect(parseMoment(moment)).toEqual({
    id: 1,
    title: '',
    type: 'note',
    status: 'uploaded',
    processing_generation: 0,
    realtime_finalization_accepted: false,
    transcript_revision: 0,
    transcript_user_edited: false,
    knowledge: { tags: [] },
  });
});

// This id is 2^53 + 1. As a number it would round to 9007199254740992, the id of another asset.
test('refuses an id beyond the safe integers', () => {
  const asset = fromJson(MomentAssetMessageSchema, { id: '9007199254740993' });
  expect(() => parseMomentAsset(asset)).toThrow('id 9007199254740993 超出安全整数范围');
});

/**
 * With latin1, each character becomes one byte, so a case can contain bytes that aren't valid
 * UTF-8, such as ff. Base64 is how protobuf's JSON carries bytes.
 */
const inline = (text: string, contentType: string) => ({
  inlineContent: Buffer.from(text, 'latin1').toString('base64'),
  contentType,
});

// An empty content type counts as text. Broken JSON, no segments, blank text and an image give
// undefined instead of an error. A file with a URL is returned for download, marked as JSON if its
// type says so.
test.each([
  [inline(' Hello\n', 'Text/Plain; charset=utf-8'), { text: 'Hello' }],
  [inline('a\xff', ''), { text: 'a\ufffd' }],
  [inline('{"segments":[{"text":"Hi"}]}', 'application/json; v=1'), { text: 'Hi' }],
  [inline('{"segments":[]}', 'application/json'), undefined],
  [inline('{', 'application/json'), undefined],
  [inline(' \n', 'text/plain'), undefined],
  [inline('x', 'image/png'), undefined],
  [
    { downloadUrl: 'u', contentType: 'application/json' },
    { download_url: 'u', transcript_json: true },
  ],
  [{ downloadUrl: 'u' }, { download_url: 'u' }],
  [{}, undefined],
])('reads the transcript file %j', (json, artifact) => {
  expect(parseTranscriptArtifact(fromJson(ArtifactContentSchema, json))).toEqual(artifact);
});

test('uses the current name for the speaker of a line', () => {
  const speaker = { speakerId: 's', displayName: 'Speaker 1' };
  const segment = fromJson(TranscriptSegmentSchema, { segmentId: 'x', text: 'Hi', speaker });
  const read = { segment_id: 'x', text: 'Hi', speaker_id: 's', start_ms: 0, origin: 'generated' };
  expect(parseTranscriptSegment(segment)).toEqual({ ...read, speaker_display_name: 'Speaker 1' });
  expect(parseTranscriptSegment(segment, new Map([['s', 'Ann']]))).toEqual({
    ...read,
    speaker_display_name: 'Ann',
  });
});

test.each([
  ['2026-01-01T00:00:29Z', true],
  ['2026-01-01T00:00:31Z', false],
  [undefined, false],
])('for a URL that expires at %s, returns %s', (expires_at, isExpiring) => {
  vi.useFakeTimers({ now: new Date('2026-01-01T00:00:00Z') });
  const asset = parseMomentAsset(fromJson(MomentAssetMessageSchema, {}));
  expect(isRecordingUrlExpiring({ asset, download_url: 'u', expires_at })).toBe(isExpiring);
  vi.useRealTimers();
});

test('removes characters that hide the real extension of a file name', () => {
  const asset = fromJson(MomentAssetMessageSchema, { id: '1', filename: 'photo\u202egnp.exe' });
  expect(parseMomentAsset(asset).filename).toBe('photognp.exe');
});
