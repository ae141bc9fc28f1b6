import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { conferenceDescriptionDigest } from './descriptionDigest.ts';
import { conferenceDescriptionExcerpt, withoutExcerpt } from './descriptionExcerpt.ts';

test.each([
  [
    'what stands below that heading',
    '# Tides\n\nHello\n\n## About\n\nOne.\n\nTwo.\n\n### More\n\nThree.',
    'One. Two.',
  ],
  [
    'else the first paragraph',
    '![Cover](a.png)\n\n| a | b |\n\n**Tides** and [ports](https://a.example)\n\nMore.',
    'Tides and ports',
  ],
  ['lists as text', '## 会议简介\r\n\r\n- 潮汐\r\n- 港口\r\n', '潮汐 港口'],
  [
    'signs that mark nothing',
    'Ages > 12, **12 €** | _2 * 8 €_, C#',
    'Ages > 12, 12 € | 2 * 8 €, C#',
  ],
  ['no more than there is room for', 'Tides and ports', 'Tides and…', 11],
])('tells %s', (_, markdown, text, limit = 100) => {
  expect(conferenceDescriptionExcerpt(markdown, limit)).toBe(text);
});

test.each([
  ['its first paragraph', 'One *tide*.\n\nTwo.\n\n## More\n\nThree.', 'Two.\n\n## More\n\nThree.'],
  ['the section about it', '## About\n\nOne\n\ntide.\n\n## More\n\nThree.', '## More\n\nThree.'],
  ['all but a heading', '# Tides\n\nOne tide.', ''],
])('leaves out of a description what the page shows already: %s', (_, markdown, rest) => {
  expect(withoutExcerpt(markdown, 'One tide.')).toBe(rest);
});

test.each(readdirSync('locales'))(
  'finds the introduction that the editor begins in “%s”',
  (language) => {
    const texts = JSON.parse(readFileSync(`locales/${language}/conference.json`, 'utf8'));
    const markdown = `Hello\n\n## ${texts.editor.section.intro}\n\nTides.`;
    expect(conferenceDescriptionExcerpt(markdown, 100)).toBe('Tides.');
  },
);

test('names each topic of the guests once, and shows no block that it cannot read', () => {
  const guests = `---
vorlane:
  version: 1
  participants:
    - { name: Inge, topics: [a, b] }
    - { name: Tom, topics: [b, c, d, e, f, g] }
---
Tides`;
  const { summary, participants, topics } = conferenceDescriptionDigest(guests);
  expect([summary, participants.length, topics.join('')]).toEqual(['Tides', 2, 'abcdef']);
  const unreadable = guests.replace('version: 1', 'version: 9');
  expect(conferenceDescriptionDigest(unreadable)).toMatchObject({
    summary: 'Tides',
    participants: [],
  });
});
