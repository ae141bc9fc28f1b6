/*
 * Checks which points of a summary get into its brief, and in which order. The alternative text
 * shows the points that were chosen, and the decoded SVG shows what was really drawn.
 */
import { expect, test } from 'vitest';
import { SummarizeDocumentSchema } from '#schema/agent/summary/v1/document_pb.ts';
import { RunSchema } from '#schema/agent/summary/v1/run_pb.ts';
import { create, fromJson } from '#schema/runtime.ts';
import { executiveBrief } from './brief.ts';

test('begins with decisions and tasks, and leaves out headings, explanations and repeated points', () => {
  // The first note mixes an escaped full stop, bold text and characters that only look like marks.
  // The second repeats the title of the decision below, so it must appear once.
  const items = [{ text: '3\\. 4. at **2 * 3 €** > 5' }, { text: 'Go on' }];
  const outline = { sections: [{ title: 'Why', items }] };
  const decisions = [{ title: 'Go on', content: 'As before.', reason: 'It works.' }];
  const topics = [{ title: 'Hire shops', summary: 'They want exact hours.' }];
  const { altText, image } = executiveBrief(
    create(RunSchema),
    fromJson(SummarizeDocumentSchema, {
      title: 'Reservations',
      templates: [
        { title: 'Notes', fullContentTemplate: outline },
        { title: 'Topics', topicsTemplate: { topics } },
        { title: 'To do', todoTemplate: { tasks: [{ title: '> 50 boxes of 3*4*5 m' }] } },
        { title: 'Decisions', decisionsTemplate: { decisions } },
      ],
    }),
  );
  // The tasks precede the decisions because the document has them in this order; both precede the
  // notes and topics, although those stand first in the document.
  expect(altText).toBe('> 50 boxes of 3*4*5 m\nGo on\n3. 4. at 2 * 3 € > 5\nHire shops');
  const picture = new TextDecoder().decode(image!.location.value as Uint8Array);
  expect(picture).not.toMatch(/Reservations|Why|exact hours/);
});

test('draws only whole points, as many as fit, and leaves out completed tasks', () => {
  // Each title has 24 filler words and ends in a word with an exclamation mark, which is found in
  // the picture only if the title was drawn to its end.
  const long = (lastWord: string) => `${'word '.repeat(24)}${lastWord}`;
  const tasks = [
    { title: 'old', status: 'TASK_STATUS_COMPLETED' },
    ...['first!', 'second!', 'third!', 'fourth!'].map((word) => ({ title: long(word) })),
  ];
  const { altText, image } = executiveBrief(
    create(RunSchema),
    fromJson(SummarizeDocumentSchema, { templates: [{ title: 'To do', todoTemplate: { tasks } }] }),
  );
  expect(altText).not.toContain('old');
  const picture = new TextDecoder().decode(image!.location.value as Uint8Array);
  // Returns the closing words, and any ellipsis, in the group of one size. An ellipsis would mean
  // that a point was cut.
  const shown = (size: string) =>
    picture
      .split(`class="${size}"`)[1]!
      .split('</g>')[0]!
      .match(/\w+!|…/g);
  // The large version has room for three of the four open tasks, the small one for one.
  expect(shown('large')).toEqual(['first!', 'second!', 'third!']);
  expect(shown('small')).toEqual(['first!']);
});
