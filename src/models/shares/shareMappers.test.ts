import { expect, test } from 'vitest';
import { fromJson } from '#schema/runtime.ts';
import { GetShareResponseSchema } from '#schema/vorlane/sharing/v1/shared_content_pb.ts';
import { mapSharedMomentView } from './shareMappers.ts';

const read = (share: object) =>
  mapSharedMomentView(fromJson(GetShareResponseSchema, { moment: { id: 7 }, ...share }));
const said = (segment: object) => ({ transcript: { segments: [{ segmentId: 's', ...segment }] } });
const brief = {
  image: { contentType: 'image/png', downloadUrl: 'https://a.example/b.png' },
  width: 8,
  height: 8,
  sourceDocumentRevision: 1,
};

test('a picture that cannot be loaded does not keep a share from being read', () => {
  const image = { ...brief.image, downloadUrl: 'http://a.example/b.png' };
  const share = read({ executiveBrief: { ...brief, image }, ...said({ text: 'Hello' }) });
  expect(share.executive_brief).toBeNull();
  expect(share.transcript?.segments).toMatchObject([{ text: 'Hello', start_ms: 0 }]);
});

test.each([
  ['no moment', { moment: undefined }, 'share moment is required'],
  ['an id that is no exact number', { moment: { id: '9007199254740992' } }, '9007199254740992'],
  ['a line without words', said({}), 'segment id and text are required'],
  ['a line before the beginning', said({ text: 'Hello', startMs: -1 }), 'start_ms is out of range'],
  ['such a line in what is live', { live: said({ text: 'a', durationMs: -1 }) }, 'duration_ms'],
])('refuses %s', (_what, share, reason) => {
  expect(() => read(share)).toThrow(reason);
});
