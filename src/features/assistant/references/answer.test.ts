/*
 * Checks the text functions that turn an assistant's answer into what users see: hiding internal
 * lines, turning markers into citations, classifying links, splitting an answer into parts and
 * choosing the transcript segments around a citation. Most cases are tables of an input and its
 * expected result, run on plain values without rendering anything.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import type { ProfileChatArtifact, ProfileChatReference } from '../chat/records.ts';
import { answerLink } from './answerLink.ts';
import { answerParts } from './answerParts.ts';
import { citationMarkers } from './citationMarkers.ts';
import { chatMessageDisplayText } from './displayText.ts';
import { citedSegmentWindow } from './sourceContext.ts';

// The full moment address in the link table below uses this origin.
beforeAll(() => vi.stubGlobal('location', { origin: 'https://vorlane.example' }));

// In the first case "[1]" is removed as a whole marker, which leaves two spaces, and "[2" is cut
// as the beginning of one. The status "wri" matches no known value, but is hidden because its line
// may still be growing. A matrix row stays because its brackets hold more than a short number, and
// because a line that is followed by another isn't searched for half markers.
test.each([
  ['Tides [1] rise [2', 'Tides  rise '],
  ['Tides rise [[rec', 'Tides rise '],
  ['Tides [[recording]] rise', 'Tides  rise'],
  ['Done.\nStatus: wri', 'Done.'],
  ['A matrix: [[1, 2], [3, 4]]\nis square', 'A matrix: [[1, 2], [3, 4]]\nis square'],
  ['```\nm = [[1, 2], [3, 4]]\nm[1]', '```\nm = [[1, 2], [3, 4]]\nm[1]'],
])('hides citation markers and internal details while the answer "%s" is arriving', (text, shown) =>
  expect(chatMessageDisplayText({ role: 'assistant', text, pending: true })).toBe(shown),
);

// Emphasis and backticks are stripped before a label is compared, so the bold "Moment ID" is
// recognised. "Status: done" stays because "done" isn't among the service's status values, and the
// fenced status stays because code is left alone.
test.each([
  ['Saved.\n- **Moment ID**: `12345`。\nTitle: Tides', 'Saved.\nTitle: Tides'],
  ['状态：已完成\nStatus: done\nStatus: MOMENT_DONE', 'Status: done'],
  ['```\nStatus: completed\n```\nStatus: completed', '```\nStatus: completed\n```'],
  [
    '来源链接：vorlane_read_meeting 返回的会议《[Tides](/moments/7)》— meeting_id=7',
    '来源：[Tides](/moments/7)',
  ],
])('shows only the lines of %j that are meant for users', (text, shown) =>
  expect(chatMessageDisplayText({ role: 'assistant', text })).toBe(shown),
);

// With three sources, "[2]" becomes a link and takes "。" into its group, while "[4]" is out of
// range and stays text. The "[1]" inside the existing link is untouched, since links can't be
// nested.
test('turns the markers of known sources into citations, and keeps them together with the punctuation after them', () => {
  const text = { type: 'text', value: 'Yes[2]。No [4].' };
  const link = { type: 'link', url: '/', children: [{ type: 'text', value: '[1]' }] };
  const paragraph = { type: 'paragraph', children: [text, link] };
  citationMarkers({ count: 3 })(paragraph);
  expect(paragraph.children).toMatchObject([
    { value: 'Yes' },
    { type: 'citationGroup', children: [{ url: '#vl-cite-2' }, { value: '。' }] },
    { value: 'No ' },
    { value: '[4]' },
    { value: '.' },
    { children: [{ value: '[1]' }] },
  ]);
});

/**
 * One reference and one file, so citation 1 exists and citation 2 doesn't. The slash in the file
 * id shows that ids are decoded after the path has been matched.
 */
const sources = {
  references: [{ source: 'vorlane_moment', external_id: '7' }] as ProfileChatReference[],
  artifacts: [{ artifact_id: 'a/b' }] as ProfileChatArtifact[],
};
test.each([
  ['#vl-cite-1', 'citation'],
  ['#vl-cite-2', 'text'],
  ['/files/a%2Fb', 'artifact'],
  ['https://vorlane.example/moments/7/', 'moment'],
  ['https://preview.vorlane.example/meetings/7', 'moment'],
  ['https://elsewhere.example/moments/7', 'address'],
  ['/moments/8', 'address'],
  ['tel:+1555', 'address'],
  [' java\nscript:alert(1)', 'text'],
  ['data:text/html,<script>', 'text'],
])('treats the link %j as %s', (address, kind) =>
  expect(answerLink(address, sources).kind).toBe(kind),
);

// The second case counts two parts because the indented "more" and the next list item both
// continue the list.
test.each([
  ['One\n\nTwo\nstill two\n\n# Three', 3],
  ['1. One\n\n   more\n\n2. Two\n\nAfter', 2],
  ['```\na\n\nb\n```\n\nAfter', 2],
  ['See [it][1].\n\n[1]: https://a.example', 1],
])('splits %j into %i parts without losing text', (text, count) => {
  const parts = answerParts(text);
  expect(parts).toHaveLength(count);
  // Blank lines stay at the end of the part before them, so joining with one line break restores
  // the text.
  expect(parts.join('\n')).toBe(text);
});

test('shows cited segments with the segments before and after them', () => {
  const segments = Array.from({ length: 12 }, (_, index) => ({ segment_id: `${index}` }));
  // Writes each segment as its id, with "…" in front if segments were skipped and "!" behind if it
  // is cited.
  const shown = (...ids: string[]) =>
    citedSegmentWindow(segments, ids)
      .map(({ segment, evidence, gapBefore }) =>
        [gapBefore && '…', segment.segment_id, evidence && '!'].filter(Boolean).join(''),
      )
      .join(' ');
  expect(shown('0')).toBe('0! 1');
  expect(shown('3', '5')).toBe('2 3! 4 5! 6');
  // The windows 1–3 and 8–10 don't touch, so segment 8 carries the gap mark.
  expect(shown('2', '9')).toBe('1 2! 3 …8 9! 10');
  expect(shown('99')).toBe('');
});
