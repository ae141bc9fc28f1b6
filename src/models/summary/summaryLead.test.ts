import { expect, test } from 'vitest';
import type { SummarySection } from '#models/summary/records.ts';
import { summaryLead } from './summaryLead.ts';

const notes = { kind: 'full_content', content: 'We  moved\nthe shed. Then it rained.', groups: [] };
const topics = { kind: 'topics', topics: [] };
const twoParagraphs = ' We planted beans.\n \nThen peas. ';

test.each([
  ['its first paragraph before sections', twoParagraphs, [topics], 'We planted beans.'],
  ['all of it where there are no sections', twoParagraphs, [], 'We planted beans.\n \nThen peas.'],
  ['nothing that a section says again', 'We moved the shed.', [topics, notes], ''],
  ['nothing that a section says later on', 'Then it rained.', [notes], ''],
  ['nothing but its title', 'The garden', [topics], ''],
  ['nothing of an empty summary', '  ', [topics], ''],
])('a summary leads with %s', (_, summary, sections, lead) => {
  expect(summaryLead(summary, sections as unknown as SummarySection[], 'The garden')).toBe(lead);
});
