/*
 * These tests read shares from JSON through the generated schema, so they cover the defaults for
 * absent fields as well as the mapping. They separate the one failure that a share survives, in
 * its brief, from those that reject it entirely.
 */
import { expect, test } from 'vitest';
import { fromJson } from '#schema/runtime.ts';
import { GetShareResponseSchema } from '#schema/vorlane/sharing/v1/shared_content_pb.ts';
import { mapSharedMomentView } from './shareMappers.ts';

/**
 * The share is spread last, so that a case can replace or remove the default moment.
 */
const read = (share: object) =>
  mapSharedMomentView(fromJson(GetShareResponseSchema, { moment: { id: 7 }, ...share }));
const said = (segment: object) => ({ transcript: { segments: [{ segmentId: 's', ...segment }] } });
const brief = {
  image: { contentType: 'image/png', downloadUrl: 'https://a.example/b.png' },
  width: 8,
  height: 8,
  sourceDocumentRevision: 1,
};

test("reads a share without its picture if the picture can't be loaded", () => {
  // Only the scheme differs from the valid brief: http instead of https.
  const image = { ...brief.image, downloadUrl: 'http://a.example/b.png' };
  const share = read({ executiveBrief: { ...brief, image }, ...said({ text: 'Hello' }) });
  expect(share.executive_brief).toBeNull();
  expect(share.transcript?.segments).toMatchObject([{ text: 'Hello', start_ms: 0 }]);
});

// 9007199254740992 is one more than the largest safe integer. The last case puts its line under
// `live`, which shows that both transcripts are checked.
test.each([
  ['a share without a moment', { moment: undefined }, 'share moment is required'],
  ['an id beyond the safe integers', { moment: { id: '9007199254740992' } }, '9007199254740992'],
  ['a line without text', said({}), 'segment id and text are required'],
  [
    'a line with a negative start',
    said({ text: 'Hello', startMs: -1 }),
    'start_ms is out of range',
  ],
  [
    'a live line with a negative duration',
    { live: said({ text: 'a', durationMs: -1 }) },
    'duration_ms',
  ],
])('refuses %s', (_what, share, reason) => {
  expect(() => read(share)).toThrow(reason);
});
