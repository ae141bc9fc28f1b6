import { isLinkAddress } from '#base/isLinkAddress.ts';
import { Marked, type RendererObject } from 'marked';
import { escapeHtml, headingStyles, tagged } from './clipboardText.ts';

const cellStyle = 'border:1px solid #d9d9d9;padding:6px 10px;text-align:left;vertical-align:top';

/** Mail programs and word processors read no style sheets, only what stands at each element. */
const renderer: RendererObject = {
  heading({ tokens, depth }) {
    const style = headingStyles[Math.min(depth, headingStyles.length) - 1]!;
    return tagged(`h${depth}`, style, this.parser.parseInline(tokens));
  },
  paragraph({ tokens }) {
    return tagged('p', 'margin:7px 0;line-height:1.7', this.parser.parseInline(tokens));
  },
  list({ ordered, start, items }) {
    const content = items.map((item) => this.listitem(item)).join('');
    const list = tagged(ordered ? 'ol' : 'ul', 'margin:8px 0 14px;padding-left:24px', content);
    return Number(start) > 1 ? list.replace('<ol', `<ol start="${start}"`) : list;
  },
  listitem({ tokens }) {
    return tagged('li', 'margin:5px 0;line-height:1.65', this.parser.parse(tokens));
  },
  checkbox: ({ checked }) => (checked ? '[x] ' : '[ ] '),
  table({ header, rows }) {
    const rowOf = (cells: typeof header) =>
      `<tr>${cells.map((cell) => this.tablecell(cell)).join('')}</tr>`;
    const content = [header, ...rows].map(rowOf).join('');
    return tagged('table', 'margin:8px 0 14px;border-collapse:collapse', content);
  },
  tablecell({ header, tokens }) {
    return tagged(header ? 'th' : 'td', cellStyle, this.parser.parseInline(tokens));
  },
  hr: () => '',
  html: ({ raw }) => (/^<br>$/.test(raw) ? raw : escapeHtml(raw)),
  link({ href, tokens }) {
    const text = this.parser.parseInline(tokens);
    const address = escapeHtml(href).replaceAll('"', '&quot;');
    return isLinkAddress(href) ? `<a href="${address}">${text}</a>` : text;
  },
  image: ({ text, href }) => escapeHtml(text || href),
};

const reader = new Marked({ gfm: true, breaks: true, renderer });

/** Markdown for a clipboard that keeps looks. */
export const markdownHtml = (markdown: string): string => reader.parse(markdown, { async: false });
