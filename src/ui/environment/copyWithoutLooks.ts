const skippedElements = 'canvas, audio, video, input, textarea, select, style, script';
const keptAttributes = ['href', 'src', 'alt', 'start', 'colSpan', 'rowSpan'];
/** The styles that are copied, because they matter to the reader. */
const keptStyles = ['font-weight', 'font-style', 'text-decoration-line', 'white-space'];

/**
 * Returns a copy of an element without its content. Buttons and layout elements become a `span` or `div`, because other
 * programs don't know them.
 */
function emptyCopy(element: HTMLElement, { display }: CSSStyleDeclaration): HTMLElement {
  const isLayout = element.matches('div, span, button, label') || element.localName.includes('-');
  const ofLayout = display.startsWith('inline') || display === 'contents' ? 'span' : 'div';
  const copy = document.createElement(isLayout ? ofLayout : element.localName);
  for (const name of keptAttributes) {
    // Read the property, because the attribute may hold a relative URL.
    const value: unknown = element.hasAttribute(name) && Reflect.get(element, name);
    if (value) copy.setAttribute(name, String(value));
  }
  return copy;
}

/** Gives the copy the styles in which the element differs from its parent. */
function copyStyles(
  copy: HTMLElement,
  style: CSSStyleDeclaration,
  parentStyle: CSSStyleDeclaration,
): void {
  for (const name of keptStyles) {
    const value = style.getPropertyValue(name);
    // Leave out `nowrap`. The page uses it to truncate text, but the copy must show the whole text.
    if (value !== parentStyle.getPropertyValue(name) && value !== 'nowrap')
      copy.style.setProperty(name, value);
  }
}

/**
 * Returns the children that are at least partly selected. Comparing every child with the range would take seconds in a
 * long transcript.
 */
function markedWithin(parent: Node, range: Range): Node[] {
  const { startContainer, startOffset, endContainer, endOffset } = range;
  const children = [...parent.childNodes];
  const first = children.findIndex((child) => child.contains(startContainer));
  const last = children.findLastIndex((child) => child.contains(endContainer));
  return children.slice(
    parent === startContainer ? startOffset : Math.max(first, 0),
    parent === endContainer ? endOffset : last < 0 ? children.length : last + 1,
  );
}

/** Returns the number of the first list item that contains selected text. */
const firstNumber = (list: HTMLOListElement, range: Range): number =>
  list.start +
  [...list.children].findIndex((item) => range.intersectsNode(item) && copyOf(item, range));

/** Returns a copy of the selected part of a node, or undefined if no visible part is selected. */
function copyOf(node: Node, range: Range): Node | undefined {
  if (node instanceof Text) {
    const end = node === range.endContainer ? range.endOffset : node.length;
    const words = node.data.slice(node === range.startContainer ? range.startOffset : 0, end);
    return words ? new Text(words) : undefined;
  }
  if (!(node instanceof HTMLElement) || node.matches(skippedElements)) return undefined;
  const style = getComputedStyle(node);
  const isSeen = style.display !== 'none' && style.visibility === 'visible';
  if (!isSeen || style.userSelect === 'none') return undefined;
  const copy = emptyCopy(node, style);
  copyStyles(copy, style, getComputedStyle(node.parentElement!));
  copy.append(...copiesWithin(node, range));
  if (copy instanceof HTMLOListElement) copy.start = firstNumber(node as HTMLOListElement, range);
  return copy.hasChildNodes() || copy.matches('img, br, hr, td, th') ? copy : undefined;
}

const copiesWithin = (parent: Node, range: Range): Node[] =>
  markedWithin(parent, range).flatMap((child) => copyOf(child, range) ?? []);

/**
 * Returns the node whose content is copied. For a selection inside a list or table, this is the parent of the list or
 * table, because items and rows alone would be invalid.
 */
function placeOf({ commonAncestorContainer: common }: Range): Node {
  const isPart = common instanceof Element && common.matches('ul, ol, table, thead, tbody, tr');
  return (isPart && common.closest('ul, ol, table')!.parentNode) || common;
}

function htmlOf(range: Range): string {
  const container = placeOf(range);
  const copy = document.createElement('span');
  copy.append(
    ...(container instanceof Text
      ? [copyOf(container, range) ?? '']
      : copiesWithin(container, range)),
  );
  const { whiteSpace } = getComputedStyle(
    container instanceof Element ? container : container.parentElement!,
  );
  if (!whiteSpace.startsWith('pre')) return copy.innerHTML;
  // The line breaks of a note are visible only because of `white-space` on a surrounding element. So set this style on
  // the copy, too.
  copy.style.whiteSpace = whiteSpace;
  return copy.outerHTML;
}

/**
 * Copies selected text without the colours, columns and buttons of the page, so that it fits into an email or a table.
 * The browser would copy all of them.
 */
export function copyWithoutLooks(): void {
  addEventListener('copy', (event) => {
    const { target, clipboardData, defaultPrevented } = event;
    const selection = getSelection();
    if (defaultPrevented || !clipboardData || selection?.rangeCount !== 1) return;
    // Text fields and editors handle `copy` themselves.
    const isField = target instanceof HTMLElement && target.matches('input, textarea');
    if (selection.isCollapsed || isField || (target as HTMLElement).isContentEditable) return;
    clipboardData.setData('text/plain', selection.toString());
    clipboardData.setData('text/html', htmlOf(selection.getRangeAt(0)));
    event.preventDefault();
  });
}
