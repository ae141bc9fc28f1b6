import { isOwnPicture } from '#ui/markdown/pictures.ts';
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
  const place = [...list.children].indexOf(item);
  const sign = list instanceof HTMLOListElement ? `${list.start + place}. ` : '- ';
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
  /** What it is counted as; nothing where it has a letter. */
  number?: number;
}

/** Signs that say more than a bullet or a number that counts, as those of clauses do: "7.1", "§ 1", "一、". */
const isClause = (sign: string): boolean =>
  /^\d+\.\d/.test(sign) || (!/^\(?\w{1,5}[.)]/.test(sign) && /\p{N}|\p{L}./u.test(sign));

/** What a paragraph is as an item of a list. The sign before its words goes, but for those of clauses. */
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
  /** The number of its first item. */
  first: number;
}

/** Word copies the items of a list as paragraphs with a bullet or a number before them: they become a list again. */
function withWordLists(html: string): string {
  if (!html.includes('mso-list:')) return html;
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  /** The lists that the next item may go on with, from the outermost to the innermost. */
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

const raised: Record<string, string> = Object.fromEntries(
  [...'0123456789+-−'].map((figure, place) => [figure, '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁻'[place]!]),
);

/** As pages and word processors write it. */
const raisedElements = ['sup', ...['', ' '].map((gap) => `[style*="vertical-align:${gap}super"]`)];

/** Markdown raises nothing: "10⁶" would become "106". Letters read the same on the line, as in "1st". */
function withRaisedFigures(html: string): string {
  if (!/<sup\b|:\s?super\b/i.test(html)) return html;
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  for (const element of body.querySelectorAll(raisedElements.join())) {
    const figures = element.textContent.trim();
    if (/^[\d+−-]+$/.test(figures))
      element.textContent = Array.from(figures, (figure) => raised[figure]!).join('');
  }
  return body.innerHTML;
}

/** A cell has room for no tasks. */
const taskBox = 'ul > li input[type=checkbox]:not(:is(td, th) *)';

/** On pages a task is an item with a checkbox. The editor knows it by its attributes, and reads the first frame in it. */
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

/** What the editor has copied itself. */
const isOwn = (html: string): boolean => html.includes('data-pm-slice');

/** Pictures that stand in the copy itself are longer than a text may be, and those of a disk or a page are seen by nobody else. */
const withoutLocalPictures = (html: string): string =>
  html.replaceAll(/<img\b[^>]*\ssrc=["']?(?:blob|data|file):[^>]*>/gi, '');

/** Whether a picture was copied that the text can show to everybody who reads it. */
export function hasSharedPicture(html: string): boolean {
  const { body } = new DOMParser().parseFromString(withoutLocalPictures(html), 'text/html');
  return [...body.querySelectorAll('img')].some((picture) =>
    isOwnPicture(picture.getAttribute('src') ?? ''),
  );
}

/** Makes of copied HTML what the editor understands. */
export function pastedHtml(html: string, inline?: InlineMode): string {
  const text = isOwn(html) ? html : withTasks(withRaisedFigures(withoutLocalPictures(html)));
  // The cells of a table would run together.
  return inline ? text.replaceAll(/<\/t[dh]>/gi, ' $&') : withPlainCells(withWordLists(text));
}
