/*
 * Checks how a citation becomes a reference to a moment, and which citations give none.
 */
import { expect, test } from 'vitest';
import { citationMomentReference } from './intents.ts';

// A missing title becomes an empty string. Segment ids count only under a `moment_transcript`
// anchor, so the `page` anchor yields an empty list. `12a` fails because the id must consist of
// digits alone.
test.each([
  [
    {
      source: 'vorlane_moment',
      external_id: '12',
      source_anchor: { kind: 'moment_transcript', segment_ids: ['a'] },
    },
    { kind: 'moment', momentId: 12, title: '', segmentIds: ['a'] },
  ],
  [
    {
      source: 'vorlane_moment',
      external_id: '7',
      title: 'Standup',
      source_anchor: { kind: 'page', segment_ids: ['a'] },
    },
    { kind: 'moment', momentId: 7, title: 'Standup', segmentIds: [] },
  ],
  [{ source: 'vorlane_moment', external_id: '12a' }, undefined],
  [{ source: 'open_web', external_id: '12' }, undefined],
])('finds the moment of a citation: %o', (citation, expected) => {
  expect(citationMomentReference(citation)).toEqual(expected);
});
