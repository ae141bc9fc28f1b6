import { escapeHtml, headingStyles, page, tagged } from './clipboardText.ts';
import { type SummarizedMoment, summaryMarkdown } from '#records/export/summaryMarkdown.ts';

/** A summary for a clipboard that takes words only. */
export const summaryPlainText = (detail: SummarizedMoment): string =>
  summaryMarkdown(detail, 'plain')
    .replace(/```json\n(.*?)```/gs, '$1')
    .replace(/^#{1,6}[^\S\n]+/gm, '')
    .replace(/\*\*(.*?)\*\*/g, '$1')
    .replace(/^[-*][^\S\n]+/gm, '• ');

const withBold = (text: string): string =>
  escapeHtml(text).replace(/\*\*(.*?)\*\*/g, '<strong>$1</strong>');

/** The same for one that keeps looks. */
export function summaryHtml(detail: SummarizedMoment): string {
  const elements: string[] = [];
  let items: string[] = [];
  let list: 'ul' | 'ol' = 'ul';
  const closeList = () => {
    if (items.length > 0)
      elements.push(tagged(list, 'margin:8px 0 14px;padding-left:24px', items.join('')));
    items = [];
  };
  for (const line of summaryMarkdown(detail, 'plain').split('\n')) {
    const [, item, text] = /^\s*(-|\d+[.)])\s+(.*)$/.exec(line) ?? [];
    const kind = item === '-' ? 'ul' : 'ol';
    if (!item || kind !== list) closeList();
    if (item) {
      list = kind;
      items.push(tagged('li', 'margin:5px 0;line-height:1.65', withBold(text!)));
      continue;
    }
    const [, signs, heading] = /^(#{1,6})\s+(.*)$/.exec(line) ?? [];
    if (signs) {
      const style = headingStyles[Math.min(signs.length, headingStyles.length) - 1]!;
      elements.push(tagged(`h${signs.length}`, style, withBold(heading!)));
    } else if (line.trim()) {
      elements.push(
        tagged('p', 'margin:7px 0;line-height:1.7', withBold(line.replace(/^>\s*/, ''))),
      );
    }
  }
  closeList();
  return page(elements);
}
