/*
 * Checks how sections built from JSON become lines for export, with free text and with a task.
 */
import { expect, test } from 'vitest';
import { SummarizeTemplateSchema } from '#schema/agent/summary/v1/document_pb.ts';
import { fromJson } from '#schema/runtime.ts';
import { sectionItems } from './sectionItems.ts';

// The first case takes its lines from `sections`, the second from `fullContent`. The bold marks
// stay, because a list mark counts only if a space or the end of the line follows.
test.each([
  [
    { fullContent: '## One\n\n- a', sections: [{ title: 'One', items: [{ text: 'a' }] }] },
    ['One', 'a'],
  ],
  [{ fullContent: '## One\n\nfirst\n- **second**' }, ['One', 'first', '**second**']],
])('exports each line of a summary once, without its Markdown marks', (content, texts) => {
  const section = fromJson(SummarizeTemplateSchema, {
    title: 'Notes',
    fullContentTemplate: content,
  });
  expect(sectionItems(section).map(({ text }) => text)).toEqual(texts);
});

test('exports a task with its details and the current name of the person who does it', () => {
  const assignee = { assigneeDisplayName: 'Chole', assigneeSpeaker: { displayName: 'Chloe' } };
  const tasks = [
    { title: 'Ring', content: 'All six.', dueAt: '2027-01-01T10:00:00Z', ...assignee },
  ];
  const section = fromJson(SummarizeTemplateSchema, { title: 'To do', todoTemplate: { tasks } });
  // The joined text is first "Ring: All six.: (Chloe)", and then the colon after the full stop is
  // dropped.
  expect(sectionItems(section)[0]!.text).toBe('Ring: All six. (Chloe)');
});
