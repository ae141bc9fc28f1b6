/*
 * Checks how sections of a summary become lines: the heading first, then the contents, with each
 * text once.
 */
import { expect, test } from 'vitest';
import { SummarizeTemplateSchema } from '#schema/agent/summary/v1/document_pb.ts';
import { fromJson } from '#schema/runtime.ts';
import { sectionsInBlocks } from './blocks.ts';

test.each([
  [
    { fullContent: '## One\n\n- a', sections: [{ title: 'One', items: [{ text: 'a' }] }] },
    ['One', 'a'],
  ],
  [{ fullContent: '## One\n\nfirst\n- **second**' }, ['One', 'first', '**second**']],
])('a summary is exported once, and without the marks before its lines', (content, texts) => {
  const section = fromJson(SummarizeTemplateSchema, {
    title: 'Notes',
    fullContentTemplate: content,
  });
  // Only marks at the beginning of a line go: `## One` becomes `One`, while `- **second**` keeps
  // its asterisks.
  expect(sectionsInBlocks([section]).map(({ text }) => text)).toEqual(['Notes', ...texts]);
});

test('what is said of a task reads as sentences, with its owner behind them as they are called now', () => {
  const assignee = { assigneeDisplayName: 'Chole', assigneeSpeaker: { displayName: 'Chloe' } };
  const tasks = [{ title: 'Ring', content: 'All six.', ...assignee }];
  const section = fromJson(SummarizeTemplateSchema, { title: 'To do', todoTemplate: { tasks } });
  // Index 0 is the heading `To do`. The joined text is first `Ring: All six.: (Chloe)`, and the
  // colon after the full stop is then removed. `Chole` gives way to the name of the speaker.
  expect(sectionsInBlocks([section])[1]!.text).toBe('Ring: All six. (Chloe)');
});
