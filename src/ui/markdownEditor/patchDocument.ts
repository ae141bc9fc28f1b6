import type { Node } from '@tiptap/pm/model';
import type { Transaction } from '@tiptap/pm/state';
import { commonLines } from '#base/commonLines.ts';

/** Neighbouring nodes of a document, and the nodes that replace them. */
interface Change {
  old: readonly Node[];
  now: readonly Node[];
  /** Position of the first old node. */
  start: number;
}

const sizeOf = (nodes: readonly Node[]): number =>
  nodes.reduce((sum, { nodeSize }) => sum + nodeSize, 0);

/**
 * Returns the differences between two lists of neighbouring nodes. The last difference comes first, so that applying it
 * doesn't move the positions of the others.
 */
function changesOf(old: readonly Node[], now: readonly Node[], start: number): Change[] {
  const [before, after] = [old, now].map((nodes) => nodes.map((node) => JSON.stringify(node)));
  const kept = [...commonLines(before!, after!), [old.length, now.length] as const];
  let [first, firstNow, place] = [0, 0, start];
  const changes = kept.map(([end, endNow]): Change => {
    const change = { old: old.slice(first, end), now: now.slice(firstNow, endNow), start: place };
    place += sizeOf(old.slice(first, end + 1));
    [first, firstNow] = [end + 1, endNow + 1];
    return change;
  });
  return changes.toReversed();
}

/** Changes the document to `next`. Parts that are equal stay untouched, so that the caret stays in its word. */
export function patchDocument(tr: Transaction, next: Node): Transaction {
  const { head, $head } = tr.selection;
  const line = $head.parent.textContent.trim();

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

  function changeNode(old: Node, now: Node, start: number): void {
    if (!old.sameMarkup(now)) tr.replaceWith(start, start + old.nodeSize, now);
    else if (old.isTextblock) changeText(old, now, start + 1);
    else changesOf(old.children, now.children, start + 1).forEach(change);
  }

  /**
   * Applies a change without replacing the node `old[written]`, in which the user is writing. Its new version is
   * `now[first]`. If `first` equals `last`, the node stays unchanged.
   */
  function changeAround(
    { old, now, start }: Change,
    written: number,
    [first, last]: [number, number],
  ) {
    const place = start + sizeOf(old.slice(0, written));
    const end = place + old[written]!.nodeSize;
    change({ old: old.slice(written + 1), now: now.slice(last), start: end });
    if (first < last) changeNode(old[written]!, now[first]!, place);
    change({ old: old.slice(0, written), now: now.slice(0, first), start });
  }

  function change(all: Change): void {
    const { old, now, start } = all;
    const placeAfter = (index: number) => start + sizeOf(old.slice(0, index + 1));
    const written = head < start ? -1 : old.findIndex((_, index) => placeAfter(index) > head);
    const words = old[written]?.textContent.trim();
    if (words === '') {
      // Keep the empty line that contains the caret, although Markdown doesn't contain this line.
      const behind = Math.max(0, now.length - (old.length - written - 1));
      changeAround(all, written, [behind, behind]);
      return;
    }
    const same = now.findIndex(({ textContent }) => textContent.includes(line || words!));
    if (old.length === now.length)
      for (const [back, node] of old.toReversed().entries()) {
        const index = old.length - 1 - back;
        changeNode(node, now[index]!, placeAfter(index - 1));
      }
    else if (written >= 0 && same >= 0) changeAround(all, written, [same, same + 1]);
    else tr.replaceWith(start, placeAfter(old.length), now);
  }

  changesOf(tr.doc.children, next.children, 0).forEach(change);
  return tr;
}
