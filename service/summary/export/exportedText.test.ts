/*
 * Writes files in the formats of the export and reads them back with independent libraries where
 * possible, to see that the text survives. The tests start at different depths: some build the
 * text from a whole summary with `summaryText`, some give Markdown directly to `renderPdf`, and
 * the last one hands each writer a text made by hand. Markdown is the one format that is read back
 * with the project's own parser.
 */
import { imageSize } from 'image-size';
import mammoth from 'mammoth';
import { extractText } from 'unpdf';
import { expect, test } from 'vitest';
import { paperMarkdown, plainTextOf } from '#models/export/paperMarkdown.ts';
import { SummarizeDocumentSchema } from '#schema/agent/summary/v1/document_pb.ts';
import { fromJson } from '#schema/runtime.ts';
import { ExportFormat } from '#schema/vorlane/summary/v1/export_pb.ts';
import { renderPdf } from './renderDocument.ts';
import { summaryText } from './exportedText.ts';
import { fileKinds } from './fileKinds.ts';

/** A summary with all kinds of sections. Each word occurs only once. */
const everything = fromJson(SummarizeDocumentSchema, {
  title: 'Everything',
  templates: [
    {
      title: 'Words',
      fullContentTemplate: {
        fullContent: [
          'Żółć příliš İstanbul Việt Ελλάδα',
          '会議 こんにちは 你好 안녕하세요 Português',
          'שלום',
          '`const tea = 1;`',
          'Party🎉',
          '**Bold** #hash "quote" \\\\ [link](https://example.com)',
        ].join('\n\n'),
      },
    },
    {
      title: 'Tasks',
      todoTemplate: { tasks: [{ title: 'Ring', status: 'TASK_STATUS_COMPLETED' }] },
    },
    {
      title: 'Chart',
      flowchartTemplate: {
        nodes: [
          { id: 'a', title: 'Begin', type: 'FLOWCHART_NODE_TYPE_START' },
          { id: 'b', title: 'Finish', type: 'FLOWCHART_NODE_TYPE_DECISION' },
        ],
        edges: [{ fromNodeId: 'a', toNodeId: 'b', label: 'then' }],
      },
    },
    {
      title: 'Table',
      tableTemplate: {
        columns: [
          { columnId: 'one', title: 'First' },
          { columnId: 'two', title: 'Second' },
        ],
        rows: [{ cells: { one: 'Left', two: 'Right' } }],
      },
    },
    {
      title: 'Map',
      mindmapTemplate: { root: { title: 'Root', children: [{ title: 'Branch' }] } },
    },
  ],
});

/**
 * The words stand in the order in which the sections must be written, because the search below
 * only goes forward. A word added to the summary has to be added here at the same place.
 */
const words =
  'Everything Words Żółć příliš İstanbul Việt Ελλάδα 会議 こんにちは 你好 안녕하세요 Português שלום const tea Party🎉 Bold #hash "quote" link Tasks Ring Chart Begin Finish Table First Second Left Right Map Root Branch'.split(
    ' ',
  );

/**
 * Each reader turns the bytes of a file back into plain text. The keys also choose which formats
 * the next test covers.
 */
const readers = {
  [ExportFormat.MARKDOWN]: async (file: Uint8Array) =>
    paperMarkdown(new TextDecoder().decode(file)).map(plainTextOf).join(' '),
  [ExportFormat.DOCX]: async (file: Uint8Array) => {
    const { value } = await mammoth.convertToHtml({ buffer: Buffer.from(file) });
    // The text of a picture is in its `alt` attribute.
    return value.replace(/<img alt="([^"]*)"[^>]*>/g, '$1').replace(/<[^>]+>/g, ' ');
  },
  [ExportFormat.PDF]: async (file: Uint8Array) => {
    const { text } = await extractText(new Uint8Array(file), { mergePages: true });
    return text;
  },
};

test.each(Object.entries(readers))(
  'writes all words of a summary in the right order (%s)',
  async (format, read) => {
    // `Object.entries` has turned the numeric formats into strings, so they are converted back.
    const { write } = fileKinds[Number(format) as ExportFormat]!;
    // The moment has no title and no summary, so every word that is found comes from the document.
    const file = await write(summaryText('en', { title: '', summary: '' }, everything));
    const found = await read(typeof file === 'string' ? new TextEncoder().encode(file) : file);
    let place = 0;
    // The search goes on behind the last word found, so a word in the wrong place counts as lost.
    // A lost word does not move `place`: with A, B, C in the text "A C", only B is reported.
    const lost = words.filter((word) => {
      const next = found.indexOf(word, place);
      if (next >= 0) place = next + word.length;
      return next < 0;
    });
    // The second argument shows the whole text that was read if the test fails.
    expect(lost, found).toEqual([]);
  },
);

// Both texts begin with the same character, which Japanese and Chinese fonts draw differently.
// Only the kana behind it tells that the first one is Japanese.
test.each([
  ['直す', 'NotoSansJP'],
  ['直接', 'NotoSansHans'],
])('draws %s with the font of its language', (text, font) => {
  // Latin-1 maps each byte to one character, so the font's name can be searched in a binary file.
  expect(Buffer.from(renderPdf(text, [])).toString('latin1')).toContain(font);
});

test('keeps columns apart, and numbers as they are', async () => {
  // The lines look like items of a Markdown list, which would be numbered 2 and 3. The 5 must
  // stay, and the tabs must leave a gap, so that 12 and 500 do not become 12500.
  const file = new Uint8Array(renderPdf('2. Jan\t12\t500\n5. May\t13\t400', []));
  const { text } = await extractText(file, { mergePages: true });
  expect(text.replaceAll(/\s+/g, ' ')).toContain('2. Jan 12 500 5. May 13 400');
});

test('breaks a word that is longer than its line', async () => {
  // The address has 20 + 4 × 60 = 260 letters and no space at which it could be broken.
  const address = `https://example.com/${'tide'.repeat(60)}`;
  const text = `${address}\n\n| a | b |\n| - | - |\n| ${address} | |`;
  const file = new Uint8Array(renderPdf(text, []));
  const { text: found } = await extractText(file, { mergePages: true });
  // Without line breaks, the address must be complete both in the paragraph and in the table cell.
  // Two occurrences split the text into three parts.
  expect(found.replaceAll('\n', '').split(address)).toHaveLength(3);
  // No line may reach 150 letters, which an unbroken address of 260 would exceed.
  expect(Math.max(...found.split('\n').map(({ length }) => length))).toBeLessThan(150);
});

test('writes a summary as one long picture', async () => {
  const text = summaryText('en', { title: '', summary: '' }, everything);
  const { width, height } = imageSize(
    (await fileKinds[ExportFormat.LONG_IMAGE]!.write(text)) as Uint8Array,
  );
  expect(height).toBeGreaterThan(width);
});

test.each(Object.entries(fileKinds))(
  'writes scripts and control characters in a text without running them or breaking the file (%s)',
  async (_, { write }) => {
    // Besides tags, this contains a control character and half of a surrogate pair, which has no
    // valid encoding of its own. The code span and the escaped bracket are already harmless in
    // Markdown and must stay as they are.
    const text =
      'a<script>b()</script>\u0007<br>c 5 < 6 \ud83d `<i>` \\<u> [d](https://e.org/?f=1&g=2)';
    const file = await write({
      language: 'en',
      markdown: text,
      paperMarkdown: text,
      flowcharts: [],
    });
    expect(file.length).toBeGreaterThan(0);
    // Binary formats only have to be written without an error. In text formats the exact result is
    // compared, where just the script tags are changed.
    if (typeof file === 'string')
      expect(file).toContain('a&lt;script>b()&lt;/script>\u0007<br>c 5 < 6 \ud83d `<i>` \\<u>');
  },
);
