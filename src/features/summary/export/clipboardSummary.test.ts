/*
 * Checks the texts that are copied from a summary and from a transcript, as plain text and as
 * HTML. The samples contain signs that Markdown or HTML would treat as markup, since the copies
 * must show them as the user knows them. The objects hold only the fields that the converters
 * read, hence the casts.
 */
import { expect, test } from 'vitest';
import { t } from '#i18n/texts.ts';
import type { SummarizedMoment } from '#models/export/summaryMarkdown.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { summaryHtml, summaryPlainText } from './clipboardSummary.ts';
import { transcriptText } from './transcriptExport.ts';

/**
 * The two titles differ, so the tests also show that the moment's title heads the copy, not
 * "Plans". The summary holds an escaped tilde, whose backslash must disappear.
 */
const about = (...sections: object[]) =>
  ({
    moment: { title: 'Tea *or* milk_shake', summary: 'In short\\~' },
    summary_document: { title: 'Plans', sections },
  }) as unknown as SummarizedMoment;

const tasks = [{ title: 'Call <Ann>', content: 'At 9', status: 'pending' }];
const status = t('labels.taskStatus.pending');

/**
 * The line break within the cell becomes a space in plain text, where each row must stay on one
 * line, and `<br>` in HTML.
 */
const table = { columns: [{ id: 'a', title: 'Who' }], rows: [{ cells: { a: 'Ann\nBob' } }] };

test('copies tasks as a list and each table row as one line in plain text', () => {
  const copied = summaryPlainText(
    about({ kind: 'todo', title: 'To do', tasks }, { kind: 'table', title: 'Table', ...table }),
  );
  expect(copied).toMatch(/^Tea \*or\* milk_shake\n\nIn short~\n/);
  // A pending task has an empty box, and its content and status follow as indented items.
  expect(copied).toContain(`\n• [ ] Call <Ann>\n  - At 9\n  - ${status}\n`);
  expect(copied).toContain('\n| Ann Bob |\n');
});

test('copies nested lists, numbered lists and tables as HTML', () => {
  const chapters = ['One', 'Two'].map((title) => ({ title, summary: 'Said', key_points: [] }));
  const root = { title: 'Tea', children: [{ title: 'Cup', children: [] }] };
  const copied = summaryHtml(
    about(
      { kind: 'todo', title: 'To do', tasks },
      { kind: 'chapters', title: 'Chapters', chapters },
      { kind: 'mindmap', title: 'Map', root },
      { kind: 'table', title: 'Table', ...table },
    ),
  );
  // Styles and line breaks are removed before the comparison, so this checks the structure and the
  // escaping, but not the looks.
  expect(copied.replaceAll(/ style="[^"]*"|\n/g, '')).toBe(
    '<div><h1>Tea *or* milk_shake</h1><p>In short~</p>' +
      `<h2>To do</h2><ul><li>[ ] Call &lt;Ann&gt;<ul><li>At 9</li><li>${status}</li></ul></li></ul>` +
      '<h2>Chapters</h2><ol><li><p><strong>One</strong></p><p>Said</p></li><li><p><strong>Two</strong></p><p>Said</p></li></ol>' +
      '<h2>Map</h2><ul><li>Tea<ul><li>Cup</li></ul></li></ul>' +
      '<h2>Table</h2><table><tr><th>Who</th></tr><tr><td>Ann<br>Bob</td></tr></table></div>',
  );
});

// With the doubling of string literals undone, the sample has two backslashes before the
// underscore and one before the tilde. Read as Markdown, the note keeps one and none. The
// conversation keeps them all, as its text is no Markdown.
test.each([
  ['note', 'In \\_alt~'],
  ['conversation', 'In \\\\_alt\\~'],
])('copies the text of a %s as plain text: %s', (type, words) => {
  const detail = {
    moment: { title: 'Folder', type },
    sources: [],
    editable_transcript: { segments: [{ text: 'In \\\\_alt\\~', start_ms: 0 }] },
  } as unknown as MomentDetail;
  expect(transcriptText(detail, 'Text')).toContain(`\n${words}\n`);
});

test('copies a note as plain text with its lines and indentation', () => {
  // The list signs and the indentation must survive, unlike in a copied summary, where the signs
  // become bullets. The label "Text" must not appear for a note.
  const text = '- Tea\n  - green\n- Milk';
  const note = { moment: { title: 'Buy', type: 'note' }, sources: [{ type: 'text', text }] };
  expect(transcriptText(note as unknown as MomentDetail, 'Text')).toBe(`Buy\n\n${text}\n`);
});
