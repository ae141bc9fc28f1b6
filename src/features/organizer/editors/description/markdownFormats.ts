import {
  BoldIcon,
  HeadingIcon,
  type IconComponent,
  ItalicIcon,
  LinkIcon,
  ListIcon,
  QuoteIcon,
} from '#ui/icons/icons.ts';

export interface MarkdownFormat {
  key: 'bold' | 'italic' | 'heading' | 'list' | 'quote' | 'link';
  icon: IconComponent;
  before: string;
  after: string;
  /** Set when `before` is added to each selected line. */
  ofLines?: true;
}

export const markdownFormats: MarkdownFormat[] = [
  { key: 'bold', icon: BoldIcon, before: '**', after: '**' },
  { key: 'italic', icon: ItalicIcon, before: '*', after: '*' },
  { key: 'heading', icon: HeadingIcon, before: '## ', after: '', ofLines: true },
  { key: 'list', icon: ListIcon, before: '- ', after: '', ofLines: true },
  { key: 'quote', icon: QuoteIcon, before: '> ', after: '', ofLines: true },
  { key: 'link', icon: LinkIcon, before: '[', after: '](https://)' },
];

interface Selection {
  start: number;
  end: number;
}

/**
 * Formats the selected part of a text, or the placeholder if nothing is selected. `written` replaces the text from
 * `from` to the end of the selection.
 */
export function formatted(
  text: string,
  { start, end }: Selection,
  { before, after, ofLines }: Pick<MarkdownFormat, 'before' | 'after' | 'ofLines'>,
  placeholder: string,
): { from: number; written: string; selection: Selection } {
  const from = ofLines ? text.slice(0, start).lastIndexOf('\n') + 1 : start;
  const chosen = text.slice(from, end) || placeholder;
  const written = ofLines
    ? chosen
        .split('\n')
        .map((line) => before + line)
        .join('\n')
    : before + chosen + after;
  return {
    from,
    written,
    selection: { start: from + before.length, end: from + written.length - after.length },
  };
}
