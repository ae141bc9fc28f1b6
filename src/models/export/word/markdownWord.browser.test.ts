/*
 * Exports small Markdown samples to Word files in a real browser, unzips them and checks the XML
 * inside. A shared helper opens each file, applies the checks that hold for all documents, and
 * returns query functions and a summary of the paragraphs. The tests then compare that summary, or
 * count elements and attributes, for their own topic. The browser is needed because the samples
 * include a flowchart that is drawn on a canvas.
 */
import { strFromU8, unzipSync } from 'fflate';
import { expect, test } from 'vitest';
import { t } from '#i18n/texts.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { flowchartMermaid } from '../mermaid.ts';
import { markdownWord } from './markdownWord.ts';

const words = 'http://schemas.openxmlformats.org/wordprocessingml/2006/main';

/** Opens the file like Word: each part must be valid XML, and each referenced part must exist. */
async function open(file: Blob) {
  // Maps the path of each part in the archive to its bytes.
  const parts = unzipSync(new Uint8Array(await file.arrayBuffer()));
  const read = (name: string) => {
    const xml = new DOMParser().parseFromString(strFromU8(parts[name]!), 'application/xml');
    // `DOMParser` doesn't throw on malformed XML but returns a document with a `parsererror`
    // element. Passing `name` as the message shows which part is broken.
    expect(xml.querySelector('parsererror')?.textContent, name).toBeUndefined();
    return xml;
  };
  for (const name of Object.keys(parts).filter((part) => /\.(xml|rels)$/.test(part))) read(name);
  const links = [...read('word/_rels/document.xml.rels').querySelectorAll('Relationship')];
  // External targets are web addresses and have no part in the archive. The others are relative to
  // the `word` folder, hence the prefix.
  for (const link of links.filter((each) => each.getAttribute('TargetMode') !== 'External'))
    expect(Object.keys(parts)).toContain(`word/${link.getAttribute('Target')}`);
  const body = read('word/document.xml').getElementsByTagNameNS(words, 'body')[0]!;
  // Finds elements at any depth, so paragraphs inside table cells count as well, in the order of
  // the document.
  const all = (name: string, within: Element = body) => [
    ...within.getElementsByTagNameNS(words, name),
  ];
  // Word reports a damaged file if a table cell doesn't end with a paragraph.
  for (const cell of all('tc')) expect(cell.lastElementChild?.localName).toBe('p');
  // With any other line rule, some programs treat the line height as fixed, and print lines over each other.
  for (const spacing of all('spacing').filter((each) => each.hasAttributeNS(words, 'line')))
    expect(spacing.getAttributeNS(words, 'lineRule')).toBe('auto');
  // Reads the first matching element. A missing element and a missing attribute both give
  // undefined.
  const valueOf = (within: Element, name: string, attribute = 'val') =>
    all(name, within)[0]?.getAttributeNS(words, attribute) ?? undefined;
  // Joins the text elements without a separator. Line breaks are elements of their own, so they
  // leave no trace in `text`.
  const paragraphs = all('p').map((paragraph) => ({
    text: all('t', paragraph)
      .map(({ textContent }) => textContent)
      .join(''),
    style: valueOf(paragraph, 'pStyle'),
    left: valueOf(paragraph, 'ind', 'left'),
    hanging: valueOf(paragraph, 'ind', 'hanging'),
  }));
  return { parts, all, valueOf, paragraphs, links };
}

test('writes headings, lists and links', async () => {
  const markdown = [
    '# Plan',
    '## Steps',
    '9. Boil',
    '10. Pour\n    - Hot\n      - Green\n        - Strong',
    '- [x] Done\n- [ ] Open',
    '# Later',
    '> Said `so`\n> **twice**',
    '---',
    '[Site](https://example.com) and [page](/here)\u0007',
  ].join('\n\n');
  const { paragraphs, links } = await open(await markdownWord(markdown));
  // The quote shows as `sotwice` because its line break isn't text. The rule `---` adds no entry,
  // the address `/here` leaves plain words, and the control character at the end is gone.
  expect(paragraphs.map(({ text, style }) => (style ? `${style}: ${text}` : text))).toEqual([
    'Title: Plan',
    'Heading1: Steps',
    '9. Boil',
    '10. Pour',
    '◦ Hot',
    '▪ Green',
    '▪ Strong',
    '☑ Done',
    '☐ Open',
    'Heading1: Later',
    'Said sotwice',
    'Site and page',
  ]);
  // The hanging indent grows with the marker: 240 for `9.` and 360 for `10.`, so that wrapped
  // lines align with the text after it.
  expect(paragraphs.slice(2, 4).map(({ hanging }) => hanging)).toEqual(['240', '360']);
  expect(links.map((link) => link.getAttribute('Target'))).toContain('https://example.com');
});

test('begins each paragraph on the side where its script begins', async () => {
  const markdown = '# שלום\n\n- مرحبا Ann!\n- Hello שלום\n\n|שם|b|\n|-|-|\n|א|2|';
  const { all } = await open(await markdownWord(markdown));
  const begins = all('p').map((each) => (all('bidi', each).length > 0 ? 'right' : 'left'));
  // The title, two list items and four table cells, in this order. `Hello שלום` begins on the left
  // because its first letter decides, and `2` has no letter, so it stays on the left too.
  expect(begins).toEqual(['right', 'right', 'left', 'right', 'left', 'right', 'left']);
  // Some programs read "left" as the beginning of the text, others as the left side. So no alignment may be set.
  expect(all('jc')).toEqual([]);
  // The header row begins with a Hebrew letter, so the order of the columns is reversed as well.
  expect(all('bidiVisual')).toHaveLength(1);
});

test.each([
  ['classic' as const, 1, undefined],
  ['clean' as const, 0, '540'],
])('writes a callout in the %s style', async (style, boxes, left) => {
  // The classic style puts the callout into a table, while the clean style uses indented
  // paragraphs.
  const { all, paragraphs } = await open(
    await markdownWord('> [!TIP]\n>\n> - **Go**\n\n> [!TIP] me', [], style),
  );
  expect(all('tbl')).toHaveLength(boxes);
  expect(paragraphs.slice(0, 2)).toMatchObject([
    { text: t('labels.contentItemKind.decision') },
    { text: '• Go' },
  ]);
  // The classic case passes no indent, so there is nothing to compare.
  if (left) expect(paragraphs[1]).toMatchObject({ left });
  // With more words on the line of the marker, the quote isn't treated as a callout, and the
  // marker stays visible.
  expect(paragraphs.at(-1)!.text).toBe('[!TIP] me');
});

test('adapts the width of a table to its texts', async () => {
  const widthsOf = async (markdown: string) => {
    const { all } = await open(await markdownWord(markdown));
    return all('gridCol').map((column) => Number(column.getAttributeNS(words, 'w')));
  };
  // Five narrow characters give 360 + 5 * 110 = 910, which is raised to 1200 like the other
  // columns. The total of 3600 is below the smallest table width of 5400, so each column grows to
  // 1800.
  expect(await widthsOf('|a|b|c|\n|-|-|-|\n|x<br>y|12345|z|')).toEqual([1800, 1800, 1800]);
  // Forty wide characters give 360 + 40 * 200 = 8360, which is cut to 5200. With 1200 for the
  // other column, the total of 6400 lies within the limits and stays as it is.
  expect(await widthsOf(`|a|b|\n|-|-|\n|${'字'.repeat(40)}|x|`)).toEqual([5200, 1200]);
});

test.each([
  ['# 会議\n\n直す', 'Yu Gothic'],
  ['# 会议\n\n直接', 'Microsoft YaHei'],
])('uses the right font for the language of %j', async (markdown, font) => {
  const { parts } = await open(await markdownWord(markdown));
  // Searches all parts, so a wrong font in the styles would fail the test as well as one in the
  // text.
  const fonts = Object.values(parts).flatMap(
    (part) => strFromU8(part).match(/eastAsia="[^"]+"/g) ?? [],
  );
  expect([...new Set(fonts)]).toEqual([`eastAsia="${font}"`]);
});

test('keeps the name of a speaker on the same page as the text', async () => {
  const { all } = await open(await markdownWord('**Ann · 0:00**\n\nGood **morning**'));
  // Both paragraphs contain bold words, but just the one that is bold as a whole is tied to the
  // next.
  expect(all('p').map((each) => all('keepNext', each).length)).toEqual([1, 0]);
});

test('keeps two adjacent tables separate', async () => {
  const { all } = await open(await markdownWord('|a|\n|-|\n\n|b|\n|-|'));
  // Word merges tables that follow each other directly, so another element must stand between
  // them.
  expect(all('tbl').map((table) => table.nextElementSibling?.localName)).not.toContain('tbl');
  expect(all('tbl')).toHaveLength(2);
});

/**
 * The second edge leads to `gone`, which no node has as its id. The export must still produce a
 * picture. The cast allows a section without all of its fields.
 */
const flowchart = {
  kind: 'flowchart',
  title: 'Tea',
  nodes: [
    { id: 'a', title: 'Hot?', type: 'decision' },
    { id: 'b', title: 'Drink', content: 'Slowly', type: 'end' },
  ],
  edges: [
    { from: 'a', to: 'b', label: 'yes' },
    { from: 'a', to: 'gone' },
  ],
} as unknown as SummarySection<'flowchart'>;

test('shows a flowchart as a picture, and as code if no picture is left', async () => {
  const diagram = `\`\`\`mermaid\n${flowchartMermaid(flowchart)}\n\`\`\``;
  // The same diagram appears twice, but one flowchart is passed. The first diagram takes its
  // picture, and the second finds none left.
  const file = await markdownWord(`${diagram}\n\n${diagram}`, [flowchart]);
  const { parts, paragraphs } = await open(file);
  const pictures = Object.keys(parts).filter((name) => name.endsWith('.png'));
  expect(pictures).toHaveLength(1);
  const picture = await createImageBitmap(new Blob([parts[pictures[0]!] as BlobPart]));
  // Three pixels for each unit of a chart that fits the page. The diamond is 220 units wide, and the margins 8.
  expect(picture.width).toBeGreaterThanOrEqual(3 * 228);
  // A fixed line height would cut off the picture.
  expect(strFromU8(parts['word/styles.xml']!)).toMatch(
    /<w:pPrDefault>.*w:lineRule="auto".*<\/w:pPrDefault>/,
  );
  // The paragraph of the picture has no text. The code follows in a single paragraph, where its
  // line breaks are not part of the text.
  expect(paragraphs.map(({ text }) => text)).toEqual([
    '',
    flowchartMermaid(flowchart).replaceAll('\n', ''),
  ]);
});
