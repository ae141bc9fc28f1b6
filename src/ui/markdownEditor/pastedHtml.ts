import { isOwnPicture } from '#ui/markdown/pictures.ts';
import type { InlineMode } from './editorExtensions.ts';

const blocks = 'ul, ol, li, h1, h2, h3, h4, h5, h6, pre, blockquote';
const tables = 'table, thead, tbody, tfoot, tr, td, th';

function asLines(element: Element): Element {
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
function withPlainCells(html: string): string {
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

interface Item {
  /** Nesting depth in the list. */
  level: number;
  tag: 'ul' | 'ol';
  /** Undefined if the item has a bullet or a letter. */
  number?: number;
}

/** Whether the label of an item is more than a bullet or a simple number, as in "7.1", "§ 1" and "一、". */
const isClause = (sign: string): boolean =>
  /^\d+\.\d/.test(sign) || (!/^\(?\w{1,5}[.)]/.test(sign) && /\p{N}|\p{L}./u.test(sign));

/**
 * Reads a paragraph as a list item, and removes its label. Returns undefined for any other paragraph, and for a clause
 * such as "§ 1", whose label stays as text.
 */
function takeItem(paragraph: Element): Item | undefined {
  const level = /mso-list:[^;]*\blevel(\d)/.exec(paragraph.getAttribute('style') ?? '')?.[1];
  if (!level) return undefined;
  const sign = paragraph.querySelector('[style*="mso-list:Ignore" i]');
  const written = sign?.textContent.trim() ?? '';
  if (isClause(written)) {
    sign!.replaceWith(`${written} `);
    return undefined;
  }
  sign?.remove();
  const [, letters] = /^\(?(\w{1,5})[.)]/.exec(written) ?? [];
  return { level: Number(level), tag: letters ? 'ol' : 'ul', number: Number(letters) || undefined };
}

interface OpenList extends Pick<Item, 'level' | 'tag'> {
  list: Element;
  /** Number of the first item. */
  first: number;
}

/** Converts the list items that Word copies as paragraphs with labels to real lists. */
function withWordLists(html: string): string {
  if (!html.includes('mso-list:')) return html;
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  /** Lists that the next item may continue, from the outermost to the innermost. */
  let open: OpenList[] = [];
  for (const paragraph of body.querySelectorAll('p')) {
    const item = takeItem(paragraph);
    if (!item) continue;
    const { level, tag, number } = item;
    if (open[0]?.list !== paragraph.previousElementSibling) open = [];
    const goesOn = (each: OpenList) =>
      each.tag === tag && (!number || number === each.first + each.list.childElementCount);
    open = open.filter((each) => each.level < level || (each.level === level && goesOn(each)));
    if (open.at(-1)?.level !== level) {
      const list = document.createElement(tag);
      if (number) list.setAttribute('start', String(number));
      const outer = open.at(-1)?.list.lastElementChild;
      if (outer) outer.append(list);
      else paragraph.before(list);
      open.push({ level, tag, list, first: number ?? 1 });
    }
    open.at(-1)!.list.appendChild(document.createElement('li')).append(paragraph);
  }
  return body.innerHTML;
}

const superscript: Record<string, string> = Object.fromEntries(
  [...'0123456789+-−'].map((figure, index) => [figure, '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁻'[index]!]),
);

/** Superscript text, as web pages and word processors write it. */
const superscriptElements = [
  'sup',
  ...['', ' '].map((gap) => `[style*="vertical-align:${gap}super"]`),
];

/**
 * Replaces superscript digits with Unicode characters, because Markdown has no superscript, and "10⁶" would become
 * "106".
 */
function withSuperscriptDigits(html: string): string {
  if (!/<sup\b|:\s?super\b/i.test(html)) return html;
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  for (const element of body.querySelectorAll(superscriptElements.join())) {
    const figures = element.textContent.trim();
    if (/^[\d+−-]+$/.test(figures))
      element.textContent = Array.from(figures, (figure) => superscript[figure]!).join('');
  }
  return body.innerHTML;
}

/** Excludes table cells, because they can't contain tasks. */
const taskBox = 'ul > li input[type=checkbox]:not(:is(td, th) *)';

/**
 * Converts list items with a checkbox to tasks. The editor recognizes a task by its data attributes, and reads its
 * content from the first element inside.
 */
function withTasks(html: string): string {
  if (!/\btype=["']?checkbox/i.test(html)) return html;
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  for (const box of body.querySelectorAll<HTMLInputElement>(taskBox)) {
    const item = box.closest('li')!;
    box.remove();
    item.append(asLines(item));
    Object.assign(item.dataset, { type: 'taskItem', checked: String(box.checked) });
    item.parentElement!.dataset.type = 'taskList';
  }
  return body.innerHTML;
}

/** Whether the HTML was copied from this editor. */
const isOwn = (html: string): boolean => html.includes('data-pm-slice');

/**
 * Removes pictures that other readers can't load, and pictures that are contained in the HTML, because they are too
 * long for a text.
 */
const withoutLocalPictures = (html: string): string =>
  html.replaceAll(/<img\b[^>]*\ssrc=["']?(?:blob|data|file):[^>]*>/gi, '');

/** Whether the HTML contains a picture that all readers of the text can load. */
export function hasSharedPicture(html: string): boolean {
  const { body } = new DOMParser().parseFromString(withoutLocalPictures(html), 'text/html');
  return [...body.querySelectorAll('img')].some((picture) =>
    isOwnPicture(picture.getAttribute('src') ?? ''),
  );
}

/** Converts pasted HTML to HTML that the editor can read. */
export function pastedHtml(html: string, inline?: InlineMode): string {
  const text = isOwn(html) ? html : withTasks(withSuperscriptDigits(withoutLocalPictures(html)));
  // Add a space after each table cell. Otherwise, the text of neighbouring cells would be joined.
  return inline ? text.replaceAll(/<\/t[dh]>/gi, ' $&') : withPlainCells(withWordLists(text));
}
