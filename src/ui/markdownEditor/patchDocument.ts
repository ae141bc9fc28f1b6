import type { Node } from '@tiptap/pm/model';
import type { Transaction } from '@tiptap/pm/state';
import { commonLines } from '#base/commonLines.ts';

const sizeOf = (nodes: readonly Node[]): number =>
  nodes.reduce((sum, { nodeSize }) => sum + nodeSize, 0);

const linesIn = (node: Node): string[] =>
  node
    .textBetween(0, node.content.size, '\n', '\n')
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean);

/**
 * Returns the nodes that may be a new version of `old`: those that are equal, or else contain the line with the caret,
 * or any line of `old`, or a line that continues one.
 */
function versionsOf(old: Node, caretLine: string, nodes: readonly Node[]): readonly Node[] {
  const lines = linesIn(old);
  const hasLine = (matches: (line: string) => boolean) => (node: Node) =>
    linesIn(node).some(matches);
  const signs = [
    (node: Node) => node.eq(old),
    hasLine((line) => line === caretLine),
    hasLine((line) => lines.includes(line)),
    hasLine((line) => lines.some((beginning) => line.startsWith(beginning))),
  ];
  return signs.map((isVersion) => nodes.filter(isVersion)).find(({ length }) => length > 0) ?? [];
}

/** Changes the document to `next`. Parts that are equal stay untouched, so that the caret stays in its word. */
export function patchDocument(tr: Transaction, next: Node): Transaction {
  const { $head } = tr.selection;
  const around = Array.from({ length: $head.depth + 1 }, (_, depth) => $head.node(depth));
  const hasCaret = (node: Node) => around.includes(node);
  const caretLine = $head.parent.textContent.trim();

  function changeText(old: Node, now: Node, start: number): void {
    const from = old.content.findDiffStart(now.content);
    // Keep a space that the user has typed at the end, although Markdown doesn't contain this space.
    if (
      from === null ||
      (from === now.content.size && !old.textBetween(from, old.content.size).trim())
    )
      return;
    const end = old.content.findDiffEnd(now.content)!;
    // If letters repeat, the differences from the start and from the end can overlap.
    const overlap = Math.max(0, from - Math.min(end.a, end.b));
    tr.replace(start + from, start + end.a + overlap, now.slice(from, end.b + overlap));
  }

  /** Changes neighbouring nodes that differ. Begins with the last one, so that the positions of the others stay valid. */
  function changeNodes(old: readonly Node[], now: readonly Node[], end: number): void {
    const written = old.findIndex(hasCaret);
    if (written >= 0 && linesIn(old[written]!).length === 0) {
      // Keep the empty line that contains the caret, although Markdown doesn't contain this line.
      const below = old.slice(written + 1);
      const firstBelow = Math.max(0, now.length - below.length);
      changeNodes(below, now.slice(firstBelow), end);
      const endAbove = end - sizeOf(old.slice(written));
      changeNodes(old.slice(0, written), now.slice(0, firstBelow), endAbove);
    } else if (old.length === now.length) {
      let start = end;
      for (const [back, node] of old.toReversed().entries())
        changeNode(node, now.at(-1 - back)!, (start -= node.nodeSize));
    } else tr.replaceWith(end - sizeOf(old), end, now);
  }

  function changeChildren(old: Node, now: Node, start: number): void {
    const written = old.children.find(hasCaret);
    const versions = written ? versionsOf(written, caretLine, now.children) : [];
    const isWritten = (node: Node) =>
      versions.includes(node) || (versions.length > 0 && node === written);
    function keysOf(nodes: readonly Node[]): string[] {
      // If other nodes have moved past the caret's node, they get different keys. They are then replaced, and the caret
      // stays in its node.
      const place = versions.length === 1 ? nodes.findIndex(isWritten) : 0;
      return nodes.map((node, index) =>
        isWritten(node) ? 'written' : `${index < place} ${JSON.stringify(node)}`,
      );
    }
    const common = commonLines(keysOf(old.children), keysOf(now.children));
    let [last, lastNow, end] = [old.childCount, now.childCount, start + old.content.size];
    for (const [index, indexNow] of common.toReversed()) {
      const between = old.children.slice(index + 1, last);
      changeNodes(between, now.children.slice(indexNow + 1, lastNow), end);
      end -= sizeOf(between) + old.child(index).nodeSize;
      changeNode(old.child(index), now.child(indexNow), end);
      [last, lastNow] = [index, indexNow];
    }
    changeNodes(old.children.slice(0, last), now.children.slice(0, lastNow), end);
  }

  function changeNode(old: Node, now: Node, start: number): void {
    if (old.eq(now)) return;
    if (!old.sameMarkup(now)) tr.replaceWith(start, start + old.nodeSize, now);
    else if (old.isTextblock) changeText(old, now, start + 1);
    else changeChildren(old, now, start + 1);
  }

  changeNode(tr.doc, next, -1);
  return tr;
}
