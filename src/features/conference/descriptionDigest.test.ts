/*
 * Checks the short text taken from a conference's Markdown description, the removal of that text
 * from the full description, and the digest that adds participants and topics. The excerpt comes
 * from a named introduction if there is one, or else from the first usable paragraph. One group of
 * cases is built from the translation files, which ties the headings known to the code to those
 * the editor inserts.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { conferenceDescriptionDigest } from './descriptionDigest.ts';
import { conferenceDescriptionExcerpt, withoutExcerpt } from './descriptionExcerpt.ts';

// A heading of any level ends the introduction, which is why “Three.” below “### More” is missing.
// In the last case the limit of 11 leaves 10 characters for the text; the blank at their end is
// trimmed before the ellipsis is added.
test.each([
  [
    'the section about the conference',
    '# Tides\n\nHello\n\n## About\n\nOne.\n\nTwo.\n\n### More\n\nThree.',
    'One. Two.',
  ],
  [
    'the first paragraph if there is no such section',
    '![Cover](a.png)\n\n| a | b |\n\n**Tides** and [ports](https://a.example)\n\nMore.',
    'Tides and ports',
  ],
  ['a list', '## 会议简介\r\n\r\n- 潮汐\r\n- 港口\r\n', '潮汐 港口'],
  [
    'characters that look like Markdown',
    'Ages > 12, **12 €** | _2 * 8 €_, C#',
    'Ages > 12, 12 € | 2 * 8 €, C#',
  ],
  ['a text that is too long', 'Tides and ports', 'Tides and…', 11],
])('makes an excerpt of %s', (_, markdown, text, limit = 100) => {
  expect(conferenceDescriptionExcerpt(markdown, limit)).toBe(text);
});

// The excerpt is compared as plain text, so “One *tide*.” matches although its Markdown differs.
// Whole sections are compared before single paragraphs, which lets an introduction of two
// paragraphs go at once.
test.each([
  ['its first paragraph', 'One *tide*.\n\nTwo.\n\n## More\n\nThree.', 'Two.\n\n## More\n\nThree.'],
  [
    'the section about the conference',
    '## About\n\nOne\n\ntide.\n\n## More\n\nThree.',
    '## More\n\nThree.',
  ],
  ['everything below a single heading', '# Tides\n\nOne tide.', ''],
])('removes the excerpt from a description: %s', (_, markdown, rest) => {
  expect(withoutExcerpt(markdown, 'One tide.')).toBe(rest);
});

// A new language fails here until its heading is added to `aboutHeading`, because the excerpt
// would then be “Hello”. The path is relative, so the tests must run from the directory that holds
// `locales`.
test.each(readdirSync('locales'))(
  'finds the introduction that the editor creates in “%s”',
  (language) => {
    const texts = JSON.parse(readFileSync(join('locales', language), 'utf8'));
    const markdown = `Hello\n\n## ${texts.conference.editor.section.intro}\n\nTides.`;
    expect(conferenceDescriptionExcerpt(markdown, 100)).toBe('Tides.');
  },
);

test('lists each topic of the guests once, and ignores guests in an unknown format', () => {
  const guests = `---
vorlane:
  version: 1
  participants:
    - { name: Inge, topics: [a, b] }
    - { name: Tom, topics: [b, c, d, e, f, g] }
---
Tides`;
  // The guests have seven different topics, a to g. The digest keeps six, so g is cut off.
  const { summary, participants, topics } = conferenceDescriptionDigest(guests);
  expect([summary, participants.length, topics.join('')]).toEqual(['Tides', 2, 'abcdef']);
  // An unknown version yields no participants, yet the block must still stay out of the summary.
  const unreadable = guests.replace('version: 1', 'version: 9');
  expect(conferenceDescriptionDigest(unreadable)).toMatchObject({
    summary: 'Tides',
    participants: [],
  });
});
