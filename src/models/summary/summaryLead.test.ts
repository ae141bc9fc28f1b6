/*
 * Checks when a summary gets an introduction and when it would only repeat the title or the main
 * section. Each row gives the summary, the sections beside it and the expected lead; the title is
 * the same for all rows.
 */
import { expect, test } from 'vitest';
import type { SummarySection } from '#models/summary/records.ts';
import { summaryLead } from './summaryLead.ts';

/**
 * The double space and the line break differ from the summary "We moved the shed.", which must
 * still count as repeated.
 */
const notes = { kind: 'full_content', content: 'We  moved\nthe shed. Then it rained.', groups: [] };
const topics = { kind: 'topics', topics: [] };
/**
 * The line between the paragraphs contains a space, but must still separate them.
 */
const twoParagraphs = ' We planted beans.\n \nThen peas. ';

test.each([
  ['its first paragraph if there are sections', twoParagraphs, [topics], 'We planted beans.'],
  [
    'its whole text if there are no sections',
    twoParagraphs,
    [],
    'We planted beans.\n \nThen peas.',
  ],
  ['no text that the main section repeats', 'We moved the shed.', [topics, notes], ''],
  ['no text that the main section contains further down', 'Then it rained.', [notes], ''],
  ['no text that repeats the title', 'The garden', [topics], ''],
  ['no text if the summary is empty', '  ', [topics], ''],
])('introduces a summary with %s', (_, summary, sections, lead) => {
  expect(summaryLead(summary, sections as unknown as SummarySection[], 'The garden')).toBe(lead);
});
