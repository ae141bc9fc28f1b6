interface Item {
  /** Nesting depth in the list. */
  level: number;
  tag: 'ul' | 'ol';
  /** Undefined if the item has a bullet or a letter. */
  number?: number;
}

/** Whether the label of an item is more than a bullet or a simple number, as in "7.1", "§ 1" and "一、". */
const isClause = (label: string): boolean =>
  /^\d+\.\d/.test(label) || (!/^\(?\w{1,5}[.)]/.test(label) && /\p{N}|\p{L}./u.test(label));

/**
 * Reads a paragraph as a list item, and removes its label. Returns undefined for any other paragraph, and for a clause
 * such as "§ 1", whose label stays as text.
 */
function takeItem(paragraph: Element): Item | undefined {
  const level = /mso-list:[^;]*\blevel(\d)/.exec(paragraph.getAttribute('style') ?? '')?.[1];
  if (!level) return undefined;
  const labelElement = paragraph.querySelector('[style*="mso-list:Ignore" i]');
  const label = labelElement?.textContent.trim() ?? '';
  if (isClause(label)) {
    labelElement!.replaceWith(`${label} `);
    return undefined;
  }
  labelElement?.remove();
  const [, letters] = /^\(?(\w{1,5})[.)]/.exec(label) ?? [];
  return { level: Number(level), tag: letters ? 'ol' : 'ul', number: Number(letters) || undefined };
}

interface OpenList extends Pick<Item, 'level' | 'tag'> {
  list: Element;
  /** Number of the first item. */
  first: number;
}

/** Creates an empty list that begins with the number of the item. */
function listBeginningAt({ tag, number }: Item): Element {
  const list = document.createElement(tag);
  if (number) list.setAttribute('start', String(number));
  return list;
}

/** Converts the list items that Word copies as paragraphs with labels to real lists. */
export function withWordLists(html: string): string {
  if (!html.includes('mso-list:')) return html;
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  /** Lists that the next item may continue, from the outermost to the innermost. */
  let open: OpenList[] = [];
  for (const paragraph of body.querySelectorAll('p')) {
    const item = takeItem(paragraph);
    if (!item) continue;
    const { level, tag, number } = item;
    if (open[0]?.list !== paragraph.previousElementSibling) open = [];
    const isContinued = (each: OpenList) =>
      each.tag === tag && (!number || number === each.first + each.list.childElementCount);
    open = open.filter((each) => each.level < level || (each.level === level && isContinued(each)));
    if (open.at(-1)?.level !== level) {
      const list = listBeginningAt(item);
      const outerItem = open.at(-1)?.list.lastElementChild;
      if (outerItem) outerItem.append(list);
      else paragraph.before(list);
      open.push({ level, tag, list, first: number ?? 1 });
    }
    open.at(-1)!.list.appendChild(document.createElement('li')).append(paragraph);
  }
  return body.innerHTML;
}
