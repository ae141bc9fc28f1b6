import type { List, ListItem, Nodes, Parents, PhrasingContent, RootContent } from 'mdast';
import { afterDay } from '#i18n/afterDay.ts';

const startOf = ({ position }: Nodes): number => position!.start.offset!;

/**
 * Returns the source from the first word of an item to the end of the whole text, or an empty text if the item doesn't
 * begin with a paragraph.
 */
const wordsOf = ({ children: [first] }: ListItem, text: string): string =>
  first?.type === 'paragraph' ? text.slice(startOf(first)) : '';

const beginsWithNumber = /^\d+[.)]\s/;

/** Whether the numbers of a list only count its items: each is one higher than the number before, or all are 0 or 1. */
function onlyCountsItems({ children: items }: List, text: string): boolean {
  const numbers = items.map((item) => Number.parseInt(text.slice(startOf(item)), 10));
  const first = numbers[0]!;
  const isDate = (item: ListItem) => afterDay.test(wordsOf(item, text));
  return (
    numbers.every((each, index) => each === first + index) ||
    (first < 2 && numbers.every((each) => each === first) && !items.some(isDate))
  );
}

/**
 * Returns the inner item if an item begins with another list in the same line. Markdown reads "1. 1. 2026" in this way.
 */
function itemInSameLine({ children: [first], position }: ListItem): ListItem | undefined {
  const isInSameLine =
    first?.type === 'list' &&
    first.children.length === 1 &&
    first.position!.start.line === position!.start.line;
  return isInSameLine ? first.children[0] : undefined;
}

/**
 * Whether a list must be shown as text, because as a list it would have other numbers than in the source, or a date
 * would be split.
 */
function isShownAsText(list: List, parent: Parents, text: string): boolean {
  if (!list.ordered) return false;
  const isInSameLine = parent.type === 'listItem' && itemInSameLine(parent) === list.children[0];
  const isDate = (item: ListItem) => beginsWithNumber.test(wordsOf(item, text));
  return isInSameLine || !onlyCountsItems(list, text) || list.children.every(isDate);
}

/** Returns the blocks of an item, with its number as text at the beginning. */
function itemAsText(item: ListItem, text: string): RootContent[] {
  const inner = itemInSameLine(item);
  const blocks = inner ? [...itemAsText(inner, text), ...item.children.slice(1)] : item.children;
  const { start } = item.position!;
  const [line, ...below] = blocks;
  if (line?.type !== 'paragraph') {
    const [sign] = /^\S+/.exec(text.slice(start.offset))!;
    const position = { start, end: start };
    return [{ type: 'paragraph', children: [{ type: 'text', value: sign }], position }, ...blocks];
  }
  const signs = `${text.slice(start.offset, startOf(line)).trimEnd()} `;
  const [words, ...others] = line.children;
  const children: PhrasingContent[] =
    words?.type === 'text'
      ? [{ ...words, value: signs + words.value }, ...others]
      : [{ type: 'text', value: signs }, ...line.children];
  return [{ ...line, children, position: { start, end: line.position!.end } }, ...below];
}

/** Adds a block. A paragraph directly below another paragraph is added to that paragraph as a new line. */
function addBlock(blocks: RootContent[], block: RootContent): RootContent[] {
  const above = blocks.at(-1);
  const isNextLine =
    above?.type === 'paragraph' &&
    block.type === 'paragraph' &&
    above.position!.end.line + 1 === block.position!.start.line;
  if (isNextLine) {
    above.children.push({ type: 'break' }, ...block.children);
    above.position = { start: above.position!.start, end: block.position!.end };
  } else blocks.push(block);
  return blocks;
}

/** Shows dates, clauses and sums as they are written. Markdown would read them as a list and change their numbers. */
export const writtenNumbersPlugin = () => (root: Nodes, source: { toString: () => string }) => {
  const text = source.toString();
  function read(parent: Nodes): void {
    if (parent.type === 'paragraph' || !('children' in parent)) return;
    parent.children.forEach(read);
    parent.children = parent.children
      .flatMap((child) =>
        child.type === 'list' && isShownAsText(child, parent, text)
          ? child.children.flatMap((item) => itemAsText(item, text))
          : [child],
      )
      .reduce(addBlock, []) as typeof parent.children;
    // Without `spread`, the paragraphs of an item would be shown without a break between them.
    if (parent.type === 'listItem')
      parent.spread ||= parent.children.filter(({ type }) => type === 'paragraph').length > 1;
  }
  read(root);
};
