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
export function withWordLists(html: string): string {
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
