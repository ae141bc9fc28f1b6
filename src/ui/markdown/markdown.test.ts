/*
 * Checks the markup that Markdown texts produce when they pass through the whole chain of plugins
 * and components, rendered to a static string without a browser. Most cases are rows of a table,
 * so a new rule for the syntax usually needs just a new row. The rows depend on the plugins
 * working together: a change in one plugin, or in their order, can break rows that seem to belong
 * to another. The check for own pictures is the exception, and calls its function directly.
 */
import { createElement } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import { MarkdownDocument } from './MarkdownDocument.tsx';
import { isOwnPicture } from './pictures.ts';

/**
 * `windowed` isn't set, so this takes the path through `drawMarkdown`. The attribute for quotes
 * and all newlines are removed to keep the expected markup short. A line break in a text therefore
 * shows only as `<br/>`.
 */
const html = (markdown: string) =>
  renderToStaticMarkup(createElement(MarkdownDocument, { markdown }))
    .replaceAll(' data-transcript-line=""', '')
    .replaceAll('\n', '');

// Each row has a name, a text and the expected markup. A regular expression stands where
// attributes or inner paragraphs don't matter. Some rows guard the limits of a rule: "a** b **c"
// stays as it is because "b" has no punctuation at an edge. With "&lt;" in the text, the parsed
// value is shorter than its source, so `cjkBoldPlugin` leaves the asterisks alone.
test.each([
  ['bold beside letters', 'a**(b)**c', '<p>a<strong>(b)</strong>c</p>'],
  [
    'bold around Chinese punctuation',
    '他说**“好。”**然后走',
    '<p>他说<strong>“好。”</strong>然后走</p>',
  ],
  ['spaces inside the asterisks', 'a** (b) **c', '<p>a<strong>(b)</strong>c</p>'],
  ['asterisks around letters without punctuation', 'a** b **c', '<p>a** b **c</p>'],
  ['three asterisks', 'a***(b)***c', '<p>a***(b)***c</p>'],
  ['asterisks in text with an entity', 'a**(b)**c &lt;', '<p>a**(b)**c &lt;</p>'],
  ['asterisks in code', '`a**(b)**c`', '<p><code>a**(b)**c</code></p>'],
  ['a line break', 'one\ntwo', '<p>one<br/>two</p>'],
  ['an empty line', 'a\n\n<br>\n\nb', '<p>a</p><p><br/></p><p>b</p>'],
  ['HTML', '<i>\n  a\n</i>', '<p>&lt;i&gt;<br/>a<br/>&lt;/i&gt;</p>'],
  ['a line break in a table cell', '| a |\n| - |\n| b<br>c |', /<td>b<br\/>c<\/td>/],
  ['bold around a Chinese colon', '**重要：**内容', '<p><strong>重要：</strong>内容</p>'],
  ['measurements', '**30*40*50** cm', '<p><strong>30*40*50</strong> cm</p>'],
  ['calculations', '3*4 = 12, **5*6 = 30**', '<p>3*4 = 12, <strong>5*6 = 30</strong></p>'],
  [
    'words with asterisks',
    'Kolleg*innen sind **Mitarbeiter*innen**, étudiant*e*s, **W**ork',
    '<p>Kolleg*innen sind <strong>Mitarbeiter*innen</strong>, étudiant*e*s, <strong>W</strong>ork</p>',
  ],
  ['formatted digits between Chinese letters', '共*3*个', '<p>共<em>3</em>个</p>'],
  ['one and two tildes', '~a~ ~~b~~', '<p>~a~ <del>b</del></p>'],
  [
    'a link',
    '[a](https://a.example)',
    '<p><a href="https://a.example" target="_blank" rel="noreferrer">a</a></p>',
  ],
  [
    'an address that runs code',
    '[a](javascript:alert(1))',
    '<p><a target="_blank" rel="noreferrer">a</a></p>',
  ],
  [
    'a picture from another server',
    '![a](https://a.example/b.png)',
    '<p><a href="https://a.example/b.png" target="_blank" rel="noreferrer">a</a></p>',
  ],
  [
    'a picture from another server inside a link',
    '[![a](https://a.example/b.png)](https://b.example)',
    '<p><a href="https://b.example" target="_blank" rel="noreferrer">a</a></p>',
  ],
  [
    'a picture that is contained in the text',
    '![a](data:image/png;base64,AA==)',
    '<p><img src="data:image/png;base64,AA==" alt="a"/></p>',
  ],
  [
    'a done and an open task',
    '- [x] a\n- [ ] b',
    /^<ul[^>]*>(<li[^>]*><input[^>]*>[ab]<\/li>){2}<\/ul>$/,
  ],
  ['a plain item among tasks', '- [x] a\n- b\n- [ ] c', /^(<ul[^>]*><li.*?<\/li><\/ul>){3}$/],
  ['numbers with gaps', '2. **a)**\n5. b', '<p>2. <strong>a)</strong><br/>5. b</p>'],
  ['dates', '1. 1. 2026 a\n\n2. 1. 2026 b', '<p>1. 1. 2026 a</p><p>2. 1. 2026 b</p>'],
  ['the same day of two months', '1. Mai\n1. Juni', '<p>1. Mai<br/>1. Juni</p>'],
  [
    'numbers with gaps, and bullets below them',
    '1. a\n    - b\n2. c\n2. d',
    /^<p>1. a<\/p><ul[^>]*><li>b<\/li><\/ul><p>2. c<br\/>2. d<\/p>$/,
  ],
  [
    'numbers with gaps inside an item with a bullet',
    '- a\n  1. b\n\n  3. c',
    /^<ul[^>]*><li><p>a<br\/>1. b<\/p><p>3. c<\/p><\/li><\/ul>$/,
  ],
  ['speakers in brackets', '[A]: yes\n[A]: let us go', '<p>[A]: yes<br/>[A]: let us go</p>'],
  ['a link with a separate address', '[a]\n\n[a]: b', /^<p><a href="b"[^>]*>a<\/a><\/p>$/],
  [
    'a date below an item with a bullet',
    '- a\n24. 12. b',
    /^<ul[^>]*><li>a<\/li><\/ul><p>24. 12. b<\/p>$/,
  ],
  [
    'a range of dates above a horizontal rule',
    '24. 12. - 26. 12.\n---',
    '<p>24. 12. - 26. 12.</p><hr/>',
  ],
  ['a date as an item', '1. a\n2. 24. May', /^<ol[^>]*><li>a<\/li><li>24. May<\/li><\/ol>$/],
  [
    'a list with several paragraphs in an item',
    '3. a\n\n   b\n4. c',
    /^<ol start="3"[^>]*><li>.*?b.*?<\/li><li>.*c.*<\/li><\/ol>$/,
  ],
  ['a list with automatic numbers', '1. a\n1. b', /^<ol[^>]*><li>a<\/li><li>b<\/li><\/ol>$/],
  ['a list inside a list', '1. 1. a\n   2. b', /^<ol[^>]*><li><ol/],
])('renders %s', (_, markdown, expected) => {
  // A string must equal the whole markup, while a pattern without anchors, such as that of the
  // table cell, may match any part of it.
  if (typeof expected === 'string') expect(html(markdown)).toBe(expected);
  else expect(html(markdown)).toMatch(expected);
});

test.each([
  ['详见https://a.example/b，谢谢', ['https://a.example/b']],
  ['“https://a.example/b.”', ['https://a.example/b']],
  ['https://a.example/bを見て', ['https://a.example/b']],
  ['https://a.example/b에서', ['https://a.example/b']],
  ['https://a.example和www.b.example/c、', ['https://a.example', 'http://www.b.example/c']],
  ['https://a.example/wiki/東京 に', ['https://a.example/wiki/東京']],
  ['https://a.example/Q3报告.pdf，谢谢', ['https://a.example/Q3报告.pdf']],
  ['https://a.example/2027年/Q3、', ['https://a.example/2027年/Q3']],
  ['https://a.example/2020–21_Cup – c', ['https://a.example/2020–21_Cup']],
  ['https://a.example/マイケル・ジャクソン。', ['https://a.example/マイケル・ジャクソン']],
  ['https://a.example/caf%C3%A9/über?a=b#c', ['https://a.example/caf%C3%A9/über?a=b#c']],
  [
    '<https://a.example/b，c> [d，e](https://a.example/f，g)',
    ['https://a.example/b，c', 'https://a.example/f，g'],
  ],
])('reads %s with the links %j', (markdown, addresses) => {
  const links = html(markdown).matchAll(/href="([^"]*)"/g);
  // Both sides are decoded, so it doesn't matter whether a letter such as "東" is percent-encoded
  // in the markup.
  expect([...links].map(([, address]) => decodeURI(address!))).toEqual(addresses.map(decodeURI));
});

test('marks each block as a possible target of a quote', () => {
  // Renders without the `html` helper, which would remove the very attribute that is tested.
  const markup = renderToStaticMarkup(
    createElement(MarkdownDocument, { markdown: '# a\n\nb\n\n- c\n\n> d' }),
  );
  // The item is marked itself, since its text has no paragraph of its own. For the quote, the
  // paragraph inside is marked and not the `blockquote`. The pattern finds the attribute only
  // directly after the tag name.
  expect(markup.match(/<\w+ data-transcript-line=""/g)).toEqual(
    ['h1', 'p', 'li', 'p'].map((name) => `<${name} data-transcript-line=""`),
  );
});

// The scheme and the whole host have to agree with the page: "http" instead of "https" fails, and
// so does a longer host that merely begins with the same name.
test.each([
  ['/pictures/a.png', true],
  ['https://vorlane.example/a.png', true],
  ['blob:https://vorlane.example/1', true],
  ['//elsewhere.example/a.png', false],
  ['http://vorlane.example/a.png', false],
  ['https://vorlane.example.elsewhere.example/a.png', false],
])('recognizes whether %s is a picture of this service: %s', (address, own) => {
  expect(isOwnPicture(address, 'https://vorlane.example/moments/1')).toBe(own);
});
