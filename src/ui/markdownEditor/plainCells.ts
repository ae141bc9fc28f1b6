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
export function withPlainCells(html: string): string {
  if (!/<t[dh]\b/i.test(html)) return html;
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  if (!body.querySelector(`:is(td, th) :is(${blocks}, ${tables})`)) return html;
  // From the innermost to the outermost.
  for (const table of [...body.querySelectorAll('table')].toReversed())
    if (isFrame(table))
      table.replaceWith(...[...table.rows].flatMap(({ cells }) => [...cells].map(asLines)));
  for (const item of body.querySelectorAll(':is(td, th) li')) markItem(item);
  for (const block of [
    ...body.querySelectorAll(`:is(td, th) :is(${blocks}, ${tables})`),
  ].toReversed())
    block.replaceWith(asLines(block));
  return body.innerHTML;
}
