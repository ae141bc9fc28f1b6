/*
 * Compares the tree from section-wise parsing with the tree from one pass, node positions
 * included, for blocks that a careless cut would break. The last case contains `]:`, so the plugin
 * leaves that text whole.
 */
import remarkGfm from 'remark-gfm';
import remarkParse from 'remark-parse';
import { unified } from 'unified';
import { expect, test } from 'vitest';
import { sectionsPlugin } from './sectionsPlugin.ts';

const whole = unified().use(remarkParse).use(remarkGfm).freeze();
const bySections = unified().use(remarkParse).use(remarkGfm).use(sectionsPlugin).freeze();

/**
 * Has 962 characters, so ten repetitions make at least 9620 and pass the 8000 from which the
 * plugin cuts a text.
 */
const paragraph = `${'Many words. '.repeat(80)}\n\n`;

test.each([
  ['headings and paragraphs', '# One\n\nTwo **words**\n\n\n\n\n**Three** words\n\n'],
  ['code with blank lines', '```\none\n\ntwo\n\n# three\n```\n\n'],
  ['code without an end in a list', '- one\n\n  ```\n  two\n\nThree\n\n'],
  ['a comment with blank lines', '<!-- one\n\ntwo\n\nthree -->\n\n'],
  ['lists with blank lines', '1. one\n\n2. two\n\n   three\n\nFour\n\n'],
  ['links with separate addresses', 'One [two]\n\n[two]: https://a.example\n\n'],
])('parses a long text in sections with the same result as in one go: %s', (_, block) => {
  const text = `${block}${paragraph}`.repeat(10);
  expect(bySections.parse(text).children).toEqual(whole.parse(text).children);
});
