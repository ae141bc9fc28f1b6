/*
 * Compares the result of plainTranscriptMarkdown with the expected text for a table of moments. A
 * row's lines go through the schema and the real mapper, then its type and sources replace the
 * mapped ones.
 */
import { expect, test } from 'vitest';
import type { MomentSource, MomentType } from '#models/moments/moment.ts';
import { mapSharedMomentView } from '#models/shares/shareMappers.ts';
import { create } from '#schema/runtime.ts';
import { GetShareResponseSchema } from '#schema/vorlane/sharing/v1/shared_content_pb.ts';
import { plainTranscriptMarkdown } from './plainTranscriptMarkdown.ts';

const note: MomentSource = { type: 'text', text: '# Tides' };
const line = { segmentId: 's', text: 'The sea *rises*' };

// The video row also has a text source, so it counts as written, and the empty result depends on
// hasAudio accepting the mixed-case 'Video/MP4'. The image row has a line but neither a written
// type nor a text source.
test.each<[what: string, type: MomentType, sources: MomentSource[], lines: object[], text: string]>(
  [
    ['the text of a note', 'note', [note], [], '# Tides'],
    [
      'the transcript of a note instead of its first text',
      'note',
      [note],
      [line],
      'The sea *rises*',
    ],
    ['the text of a pasted conversation', 'conversation', [note], [], '# Tides'],
    [
      'no text for a conversation with sound',
      'conversation',
      [note, { type: 'audio' }],
      [line],
      '',
    ],
    ['no text for a video', 'file', [note, { type: 'file', mime_type: 'Video/MP4' }], [], ''],
    ['no text for an image', 'image', [{ type: 'image' }], [line], ''],
  ],
)('returns %s', (_what, type, sources, segments, text) => {
  const reply = create(GetShareResponseSchema, { moment: { id: 1n }, transcript: { segments } });
  const share = mapSharedMomentView(reply);
  expect(plainTranscriptMarkdown({ ...share, moment: { ...share.moment, type, sources } })).toBe(
    text,
  );
});
