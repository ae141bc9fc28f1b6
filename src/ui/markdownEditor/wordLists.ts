/** How deep an item of a list stands, and what its list is. The sign before its words goes. */
function takeItem(paragraph: Element): { level: number; tag: 'ul' | 'ol' } | undefined {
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
  for (const paragraph of body.querySelectorAll('p')) {
    const item = takeItem(paragraph);
    if (!item) continue;
    const { level, tag } = item;
    const before = paragraph.previousElementSibling;
    const isNested = level > 1 && before?.matches('ul, ol') === true;
    let list = isNested || before?.localName === tag ? before! : document.createElement(tag);
    if (list !== before) paragraph.before(list);
    for (let depth = 1; isNested && depth < level; depth += 1) {
      const outer = list.lastElementChild!;
      const last = outer.lastElementChild!;
      list = last.localName === tag ? last : outer.appendChild(document.createElement(tag));
    }
    list.appendChild(document.createElement('li')).append(paragraph);
  }
  return body.innerHTML;
}
