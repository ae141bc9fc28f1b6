/*
 * Checks which lines a summary quotes and which marks it removes from them.
 */
import { expect, test } from 'vitest';
import { DetailLevel } from '#schema/agent/summary/v1/summary_options_pb.ts';
import { TranscriptSegmentSchema } from '#schema/agent/summary/v1/transcript_pb.ts';
import { create } from '#schema/runtime.ts';
import { summarize, withoutMark } from './summarize.ts';

test('leaves out empty list entries and the frames of tables', () => {
  // A mark may end the line, so "-" and "2." count as empty. Two of the seven lines remain.
  const lines = ['- Milk', '- ', '-', '- [ ]', '2.', '| a | b |', '| --- | --- |'];
  const segments = lines.map((text) => create(TranscriptSegmentSchema, { text }));
  const [whole] = summarize(segments, [], DetailLevel.DETAILED);
  expect(whole).toMatchObject({
    template: { value: { sections: [{ items: [{ text: 'Milk' }, { text: 'a · b' }] }] } },
  });
});

// A number stays if the words after it show that it is a day. In "- [ ] 3. Mai" only the first
// mark is removed, so the day survives.
test.each([
  ['31. Dezember: Frist', '31. Dezember: Frist'],
  ['24. Dez. frei', '24. Dez. frei'],
  ['2025. 1. 6. 회의', '2025. 1. 6. 회의'],
  ['- [ ] 3. Mai', '3. Mai'],
  ['2. Budget', 'Budget'],
  ['2. Prof. Huber', 'Prof. Huber'],
])('quotes %j as %j', (line, text) => {
  expect(withoutMark(line)).toBe(text);
});
