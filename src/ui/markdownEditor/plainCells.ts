const blocks = 'ul, ol, li, h1, h2, h3, h4, h5, h6, pre, blockquote';
const tables = 'table, thead, tbody, tfoot, tr, td, th';

/** Moves the content of an element into a `div`, which the editor reads as lines. */
export function asLines(element: Element): Element {
  const lines = element.ownerDocument.createElement('div');
  lines.append(...element.childNodes);
  return lines;
}

/** Whether a table is only used for layout, as in many emails and web pages. Such a table has a single column. */
const isLayoutTable = (table: HTMLTableElement): boolean =>
  table.querySelector(blocks) !== null && [...table.rows].every(({ cells }) => cells.length < 2);

function markItem(item: Element): void {
  const list = item.parentElement!;
  const itemIndex = [...list.children].indexOf(item);
  const sign = list instanceof HTMLOListElement ? `${list.start + itemIndex}. ` : '- ';
  const first = item.firstElementChild;
  (first?.localName === 'p' ? first : item).prepend(sign);
}

/**
 * Converts lists, headings and other blocks in table cells to plain lines. Markdown supports only text in cells, so
 * other blocks would split the table.
 */
export function withPlainCells(html: string): string {
  if (!/<t[dh]\b/i.test(html)) return html;
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  if (!body.querySelector(`:is(td, th) :is(${blocks}, ${tables})`)) return html;
  // Begin with the innermost table.
  for (const table of [...body.querySelectorAll('table')].toReversed()) {
    if (!isLayoutTable(table)) continue;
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
