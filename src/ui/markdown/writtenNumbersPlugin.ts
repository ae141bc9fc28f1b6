import type { List, ListItem, Nodes, Root } from 'mdast';
import type { Parser, Processor } from 'unified';

/** Code points that no text ever has stand in for the sign behind a number that begins no item. */
const standIns: Record<string, string> = { '.': '\uFDEE', ')': '\uFDEF' };
const signs: Record<string, string> = { '\uFDEE': '.', '\uFDEF': ')' };

function* listsIn(node: Nodes): Generator<List> {
  if (node.type === 'list') yield node;
  if (node.type === 'paragraph' || !('children' in node)) return;
  for (const child of node.children) yield* listsIn(child);
}

const startOf = ({ position }: Nodes): number => position!.start.offset!;

/** A number that stands right behind the one of an item, as in "1. 1. 2026". */
function numberBehind({ children: [first], position }: ListItem): List | undefined {
  const isBehind =
    first?.type === 'list' && first.ordered && first.position!.start.line === position!.start.line;
  return isBehind && first.children.length === 1 ? first : undefined;
}

/** Whether the numbers of a list say nothing but that its items follow one another. */
function isCounted({ children: items }: List, text: string): boolean {
  const numbers = items.map((item) => Number.parseInt(text.slice(startOf(item)), 10));
  const first = numbers[0]!;
  return (
    numbers.every((number, place) => number === first + place) ||
    (first < 2 && numbers.every((number) => number === first))
  );
}

/** Where the signs stand that begin no item: a list would show other numbers than somebody has written. */
function falseSigns(root: Root, text: string): Set<number> {
  const lists = [...listsIn(root)].filter(({ ordered }) => ordered);
  const isFalse = (list: List) =>
    !isCounted(list, text) || list.children.every((item) => numberBehind(item));
  const items = lists.flatMap((list) => [
    ...(isFalse(list) ? list.children : []),
    ...list.children.flatMap((item) => numberBehind(item)?.children ?? []),
  ]);
  return new Set(items.map((item) => startOf(item) + text.slice(startOf(item)).search(/[.)]/)));
}

function showSigns(node: Nodes): void {
  const values = node as unknown as Record<string, unknown>;
  for (const [name, value] of Object.entries(values))
    if (typeof value === 'string')
      values[name] = value.replaceAll(/[\uFDEE\uFDEF]/g, (standIn) => signs[standIn]!);
  if ('children' in node) node.children.forEach(showSigns);
}

/** Leaves dates, clauses and sums as they are written, where Markdown would count on from their first number. */
export function writtenNumbersPlugin(this: Processor): void {
  const readLists = this.parser as Parser<Root>;
  const read: Parser<Root> = (text, file) => {
    const root = readLists(text, file);
    const places = falseSigns(root, text);
    if (places.size === 0) return root;
    const hidden = text.replaceAll(/[.)]/g, (sign, place: number) =>
      places.has(place) ? standIns[sign]! : sign,
    );
    const shown = read(hidden, file);
    showSigns(shown);
    return shown;
  };
  this.parser = read;
}
