import { expect, test } from 'vitest';
import type { MomentSource, MomentType } from '#models/moments/moment.ts';
import { mapSharedMomentView } from '#models/shares/shareMappers.ts';
import { create } from '#schema/runtime.ts';
import { GetShareResponseSchema } from '#schema/vorlane/sharing/v1/shared_content_pb.ts';
import { plainTranscriptMarkdown } from './plainTranscriptMarkdown.ts';

const note: MomentSource = { type: 'text', text: '# Tides' };
const line = { segmentId: 's', text: 'The sea *rises*' };

test.each<[what: string, type: MomentType, sources: MomentSource[], lines: object[], text: string]>(
  [
    ['a note', 'note', [note], [], '# Tides'],
    ['a note that was written down anew', 'note', [note], [line], 'The sea *rises*'],
    ['a pasted conversation', 'conversation', [note], [], '# Tides'],
    ['a conversation that was heard', 'conversation', [note, { type: 'audio' }], [line], ''],
    ['a film', 'file', [note, { type: 'file', mime_type: 'Video/MP4' }], [], ''],
    ['a picture', 'image', [{ type: 'image' }], [line], ''],
  ],
)('of %s', (_what, type, sources, segments, text) => {
  const reply = create(GetShareResponseSchema, { moment: { id: 1n }, transcript: { segments } });
  const share = mapSharedMomentView(reply);
  expect(plainTranscriptMarkdown({ ...share, moment: { ...share.moment, type, sources } })).toBe(
    text,
  );
});
