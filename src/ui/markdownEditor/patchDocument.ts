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
 * Returns the new version of `old`: the only node that contains the line with the caret, or else the only node in which a
 * line begins with a line of `old`.
 */
function versionOf(old: Node, caretLine: string, nodes: readonly Node[]): Node | undefined {
  const lines = linesIn(old);
  function onlyNodeWith(matches: (line: string) => boolean): Node | undefined {
    const [node, ...others] = nodes.filter((each) => linesIn(each).some(matches));
    return others.length === 0 ? node : undefined;
  }
  return (
    onlyNodeWith((line) => line === caretLine) ??
    onlyNodeWith((line) => lines.some((beginning) => line.startsWith(beginning)))
  );
}

/** Replaces the part of a paragraph that differs. */
function changeText(tr: Transaction, old: Node, now: Node, start: number): void {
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

/** Changes the document to `next`. Parts that are equal stay untouched, so that the caret stays in its word. */
export function patchDocument(tr: Transaction, next: Node): Transaction {
  const { $head } = tr.selection;
  const caretAncestors = Array.from({ length: $head.depth + 1 }, (_, depth) => $head.node(depth));
  const hasCaret = (node: Node) => caretAncestors.includes(node);
  const caretLine = $head.parent.textContent.trim();

  /** Changes neighbouring nodes that differ. Begins with the last one, so that the positions of the others stay valid. */
  function changeNodes(old: readonly Node[], now: readonly Node[], end: number): void {
    const caretIndex = old.findIndex(hasCaret);
    if (caretIndex >= 0 && linesIn(old[caretIndex]!).length === 0) {
      // Keep the empty line that contains the caret, although Markdown doesn't contain this line.
      const below = old.slice(caretIndex + 1);
      const firstBelow = Math.max(0, now.length - below.length);
      changeNodes(below, now.slice(firstBelow), end);
      const endAbove = end - sizeOf(old.slice(caretIndex));
      changeNodes(old.slice(0, caretIndex), now.slice(0, firstBelow), endAbove);
    } else if (old.length === now.length) {
      let start = end;
      for (const [back, node] of old.toReversed().entries())
        changeNode(node, now.at(-1 - back)!, (start -= node.nodeSize));
    } else tr.replaceWith(end - sizeOf(old), end, now);
  }

  /** Replaces a list of nodes by its new version. Nodes that are in both versions stay untouched. */
  function changeList(old: readonly Node[], now: readonly Node[], end: number): void {
    const keysOf = (nodes: readonly Node[]) => nodes.map((node) => JSON.stringify(node));
    let [last, lastNow] = [old.length, now.length];
    for (const [index, indexNow] of commonLines(keysOf(old), keysOf(now)).toReversed()) {
      const between = old.slice(index + 1, last);
      changeNodes(between, now.slice(indexNow + 1, lastNow), end);
      end -= sizeOf(between) + old[index]!.nodeSize;
      [last, lastNow] = [index, indexNow];
    }
    changeNodes(old.slice(0, last), now.slice(0, lastNow), end);
  }

  function changeChildren({ children, content }: Node, now: Node, start: number): void {
    const end = start + content.size;
    const caretIndex = children.findIndex(hasCaret);
    const version =
      children[caretIndex] && versionOf(children[caretIndex], caretLine, now.children);
    if (!version) return changeList(children, now.children, end);
    // The caret stays in its node, even if the nodes around it have been moved.
    const versionIndex = now.children.indexOf(version);
    const above = children.slice(0, caretIndex);
    changeList(children.slice(caretIndex + 1), now.children.slice(versionIndex + 1), end);
    changeNode(children[caretIndex]!, version, start + sizeOf(above));
    changeList(above, now.children.slice(0, versionIndex), start + sizeOf(above));
  }

  function changeNode(old: Node, now: Node, start: number): void {
    if (old.eq(now)) return;
    if (!old.sameMarkup(now)) tr.replaceWith(start, start + old.nodeSize, now);
    else if (old.isTextblock) changeText(tr, old, now, start + 1);
    else changeChildren(old, now, start + 1);
  }

  changeNode(tr.doc, next, -1);
  return tr;
}
