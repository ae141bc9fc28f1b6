/*
 * Checks the text functions behind the description editor without rendering it: `formatted` with
 * selections and with the placeholder, and `withSection` with its spacing and language.
 */
import { expect, test } from 'vitest';
import { setLanguage } from '#i18n/languages.ts';
import { formatted, markdownFormats } from './markdownFormats.ts';
import { withSection } from './sectionStarters.ts';

test.each([
  ['bold', 'a [b] c', 'a **[b]** c'],
  ['bold', 'a []', 'a **[text]**'],
  ['list', 'a\nb[c\nd\ne]', 'a\n- [bc\n- d\n- e]'],
  ['heading', '[]', '## [text]'],
  ['quote', 'ab[]', '> [ab]'],
  ['link', '[here]', '[[here]](https://)'],
])('the format %s turns %j into %j', (key, before, after) => {
  const format = markdownFormats.find((each) => each.key === key)!;
  // The outer square brackets mark the selection and are taken out. `a [b] c` becomes `a b c` with
  // start 2 and end 3, which is one less than the index of `]` because `[` is gone.
  const start = before.indexOf('[');
  const end = before.lastIndexOf(']') - 1;
  const plain = before.slice(0, start) + before.slice(start + 1, end + 1) + before.slice(end + 2);
  const { from, written, selection } = formatted(plain, { start, end }, format, 'text');
  const text = plain.slice(0, from) + written + plain.slice(end);
  const marked = `${text.slice(0, selection.start)}[${text.slice(selection.start, selection.end)}]${text.slice(selection.end)}`;
  expect(marked).toBe(after);
});

test('adds a section after one empty line, or at the top of an empty text', async () => {
  await setLanguage('zh');
  expect(withSection(' \n', 'intro')).toBe('## 会议简介\n\n');
  await setLanguage('en');
  expect(withSection('Words \n\n\n', 'agenda')).toMatch(
    /^Words\n\n## Agenda\n\n\| Time .+\n\| --- /,
  );
});
