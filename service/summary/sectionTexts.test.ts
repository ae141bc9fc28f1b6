/*
 * Checks that the texts of a section come back as separate entries, without data meant for
 * programs.
 */
import { expect, test } from 'vitest';
import { SummarizeTemplateSchema } from '#schema/agent/summary/v1/document_pb.ts';
import { fromJson } from '#schema/runtime.ts';
import { sectionTexts } from './sectionTexts.ts';

const outline = [{ title: 'One', items: [{ text: 'a' }] }];
/**
 * The status is dropped because its value looks like an enum name, whereas `taskId` and `dueAt`
 * are dropped because of their field names.
 */
const task = { title: 'Ring', content: 'All six.', status: 'TASK_STATUS_IN_PROGRESS' };

test.each([
  [{ fullContentTemplate: { fullContent: '## One\n\n- a', sections: outline } }, ['One', 'a']],
  [
    { fullContentTemplate: { fullContent: '## One\n\nfirst\n- **second**' } },
    ['One', 'first', '**second**'],
  ],
  [
    { todoTemplate: { tasks: [{ ...task, taskId: '1', dueAt: '2027-01-01T10:00:00Z' }] } },
    ['Ring', 'All six.'],
  ],
])('returns each text that people read in %j once', (content, texts) => {
  const section = fromJson(SummarizeTemplateSchema, { title: 'Notes', ...content });
  expect(sectionTexts(section)).toEqual(texts);
});
