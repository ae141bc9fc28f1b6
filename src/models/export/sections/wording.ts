import { formatDateTime } from '#i18n/dates.ts';
import { t } from '#i18n/texts.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import { statement } from '#ui/markdown/statement.ts';
import { codeSpan } from '../codeSpan.ts';

/**
 * The use of the Markdown: a Markdown file, the source of a Word document, or plain text without inline code and
 * diagrams.
 */
export type MarkdownMode = 'markdown' | 'word' | 'plain';

export const joinParts = (...parts: (string | undefined)[]): string =>
  parts.filter(Boolean).join(' · ');

/** Returns a time in the user's format. Any other text is returned unchanged. */
export const instant = (value = ''): string => formatDateTime(value) || value;

/** Indents all lines of a text except the first, so that they stay in the same list item. */
export const continued = (text: string, indent: number | string): string =>
  statement(text).replaceAll('\n', `\n${typeof indent === 'string' ? indent : ' '.repeat(indent)}`);

/** Makes each paragraph bold separately, because bold text in Markdown ends at a blank line. */
export const boldParagraphs = (text: string): string =>
  text
    .split(/\n\s*\n/)
    .map((paragraph) => `**${paragraph}**`)
    .join('\n\n');

export const titled = (title: string, text?: string): string =>
  text ? t('common.labelled', { label: title, value: text }) : title;

/** Returns "from → label → to". */
export const arrow = (from: string, label: string | undefined, to: string): string =>
  [from, label, to].filter(Boolean).join(' → ');

export const fenced = (diagram: string): string[] => ['```mermaid', diagram, '```'];

const cell = (text: string) => text.replaceAll('|', '\\|').replaceAll('\n', '<br>');
const row = (cells: readonly string[]) => `| ${cells.join(' | ')} |`;

export const table = (columns: readonly string[], rows: readonly string[][]): string[] =>
  columns.length === 0
    ? []
    : [
        row(columns.map(cell)),
        row(columns.map(() => '---')),
        ...rows.map((cells) => row(cells.map(cell))),
      ];

/** Returns the formatting functions that differ between the modes. */
export function wordingOf(mode: MarkdownMode) {
  const marked = (text: string): string => (text && mode !== 'plain' ? codeSpan(text) : text);
  const person = (name?: string): string => marked(speakerLabel(name));
  return {
    mode,
    marked,
    person,
    assignee: (name?: string): string => (name ? `${t('summary.assignee')} ${person(name)}` : ''),
    due: (date?: string): string => (date ? t('summary.due', { date: instant(date) }) : ''),
    /** Writes blocks as callouts, with horizontal rules between them. */
    callouts(type: 'TIP' | 'NOTE' | 'WARNING', blocks: readonly string[][]): string[] {
      if (mode === 'plain') return blocks.flatMap((lines) => [...lines, '']);
      return blocks.flatMap((lines, index) => [
        ...(index > 0 ? ['---', ''] : []),
        `> [!${type}]`,
        '>',
        ...lines.flatMap((line) => line.split('\n')).map((line) => `> ${line}`),
        '',
      ]);
    },
  };
}

export type Wording = ReturnType<typeof wordingOf>;
