/*
 * Checks which page path follows from a piece of evidence and a quote: a chat leads to its thread,
 * a `vorlane_moment` to the timeline, and a source without a usable id or page to undefined.
 */
import { expect, test } from 'vitest';
import { profileReferencePath } from './profileReferencePath.ts';

const moment = { source: 'vorlane_moment', external_id: '42' };
/**
 * The spaces and the slash show that the id is trimmed first and encoded afterwards, so ' s/1 '
 * becomes `s%2F1`.
 */
const chat = { source: 'chat', chat_session_id: ' s/1 ' };

type Evidence = Parameters<typeof profileReferencePath>[0];

// The ids of an anchor win over those of the evidence, and a segment id wins over the quote.
test.each<[Evidence, string, string | undefined]>([
  [{ ...chat }, '', '/chat/s%2F1'],
  [{ ...chat, chat_message_id: 'm1' }, '', '/chat/s%2F1?message=m1'],
  [
    { ...chat, source_anchor: { kind: 'chat_turn', session_id: 's2', user_message_id: 'm2' } },
    '',
    '/chat/s2?message=m2',
  ],
  [{ source: 'chat' }, '', undefined],
  [moment, '', '/timeline?id=42&tab=transcript'],
  [moment, ' two words ', '/timeline?id=42&tab=transcript&quote=two+words'],
  [
    {
      ...moment,
      source_anchor: { kind: 'moment_transcript', transcript_revision: 1, segment_ids: ['a', 'b'] },
    },
    'quote',
    '/timeline?id=42&tab=transcript&segment_id=a',
  ],
  [{ ...moment, external_id: '-4' }, '', undefined],
  [{ source: 'open_web', external_id: '42' }, '', undefined],
])('links the evidence %j with the quote %j to %s', (evidence, quote, path) => {
  expect(profileReferencePath(evidence, quote)).toBe(path);
});
