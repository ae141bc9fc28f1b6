import type { InlineMode } from './editorExtensions.ts';

const blocks = 'ul, ol, li, h1, h2, h3, h4, h5, h6, pre, blockquote';
const tables = 'table, thead, tbody, tfoot, tr, td, th';

function asLines(element: Element): Element {
  const lines = element.ownerDocument.createElement('div');
  lines.append(...element.childNodes);
  return lines;
}

/** Mail and web pages lay out their text in a table of one column. */
const isFrame = (table: HTMLTableElement): boolean =>
  table.querySelector(blocks) !== null && [...table.rows].every(({ cells }) => cells.length < 2);

function markItem(item: Element): void {
  const list = item.parentElement!;
  const sign = list.localName === 'ol' ? `${[...list.children].indexOf(item) + 1}. ` : '- ';
  const first = item.firstElementChild;
  (first?.localName === 'p' ? first : item).prepend(sign);
}

/**
 * Markdown has nothing but lines in the cells of a table: lists and headings in them become such, or the table would be
 * torn apart around them.
 */
function withPlainCells(html: string): string {
  if (!/<t[dh]\b/i.test(html)) return html;
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  if (!body.querySelector(`:is(td, th) :is(${blocks}, ${tables})`)) return html;
  // From the innermost to the outermost.
  for (const table of [...body.querySelectorAll('table')].toReversed()) {
    if (!isFrame(table)) continue;
    const cells = [...table.rows].flatMap((row) => [...row.cells]);
    table.replaceWith(...[table.caption ?? [], cells].flat().map(asLines));
  }
  for (const item of body.querySelectorAll(':is(td, th) li')) markItem(item);
  for (const block of [
    ...body.querySelectorAll(`:is(td, th) :is(${blocks}, ${tables})`),
  ].toReversed())
    block.replaceWith(asLines(block));
  return body.innerHTML;
}

interface Item {
  /** How deep it stands. */
  level: number;
  tag: 'ul' | 'ol';
}

/** What a paragraph is as an item of a list. The sign before its words goes. */
function takeItem(paragraph: Element): Item | undefined {
  const level = /mso-list:[^;]*\blevel(\d)/.exec(paragraph.getAttribute('style') ?? '')?.[1];
  if (!level) return undefined;
  const sign = paragraph.querySelector('[style*="mso-list:Ignore" i]');
  sign?.remove();
  const isCounted = /^\s*\(?\w{1,5}[.)]/.test(sign?.textContent ?? '');
  return { level: Number(level), tag: isCounted ? 'ol' : 'ul' };
}

/** Word copies the items of a list as paragraphs with a bullet or a number before them: they become a list again. */
function withWordLists(html: string): string {
  if (!html.includes('mso-list:')) return html;
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  /** The lists that the next item may go on with, from the outermost to the innermost. */
  let open: (Item & { list: Element })[] = [];
  for (const paragraph of body.querySelectorAll('p')) {
    const item = takeItem(paragraph);
    if (!item) continue;
    const { level, tag } = item;
    if (open[0]?.list !== paragraph.previousElementSibling) open = [];
    open = open.filter((each) => each.level < level || (each.level === level && each.tag === tag));
    if (open.at(-1)?.level !== level) {
      const list = document.createElement(tag);
      const outer = open.at(-1)?.list.lastElementChild;
      if (outer) outer.append(list);
      else paragraph.before(list);
      open.push({ level, tag, list });
    }
    open.at(-1)!.list.appendChild(document.createElement('li')).append(paragraph);
  }
  return body.innerHTML;
}

/** What the editor has copied itself. */
const isOwn = (html: string): boolean => html.includes('data-pm-slice');

/** Pictures that stand in the copy itself are longer than a text may be, and those of a disk or a page are seen by nobody else. */
export const withoutLocalPictures = (html: string): string =>
  html.replaceAll(/<img\b[^>]*\ssrc=["']?(?:blob|data|file):[^>]*>/gi, '');

/** Makes of copied HTML what the editor understands. */
export function pastedHtml(html: string, inline?: InlineMode): string {
  const text = isOwn(html) ? html : withoutLocalPictures(html);
  // The cells of a table would run together.
  return inline ? text.replaceAll(/<\/t[dh]>/gi, ' $&') : withPlainCells(withWordLists(text));
}
