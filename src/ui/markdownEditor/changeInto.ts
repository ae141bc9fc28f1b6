import type { Node } from '@tiptap/pm/model';
import type { Transaction } from '@tiptap/pm/state';
import { commonLines } from '#base/commonLines.ts';

/** Neighbours in a document, and what comes in their place. */
interface Change {
  old: readonly Node[];
  now: readonly Node[];
  /** Where the first of them begins. */
  start: number;
}

const sizeOf = (nodes: readonly Node[]): number =>
  nodes.reduce((sum, { nodeSize }) => sum + nodeSize, 0);

/** What differs between two lists of neighbours, the last first: the places before it stay what they are. */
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

/** Makes another document out of the one that is written. What both have in common stays, and the caret in its word. */
export function changeInto(next: Node, tr: Transaction): Transaction {
  const { head, $head } = tr.selection;
  const line = $head.parent.textContent;

  function changeText(old: Node, now: Node, start: number): void {
    const from = old.content.findDiffStart(now.content);
    if (from === null) return;
    const end = old.content.findDiffEnd(now.content)!;
    // Where letters repeat, the two differences would overlap.
    const overlap = Math.max(0, from - Math.min(end.a, end.b));
    tr.replace(start + from, start + end.a + overlap, now.slice(from, end.b + overlap));
  }

  function changeNode(old: Node, now: Node, start: number): void {
    if (!old.sameMarkup(now)) tr.replaceWith(start, start + old.nodeSize, now);
    else if (old.isTextblock) changeText(old, now, start + 1);
    else changesOf(old.children, now.children, start + 1).forEach(change);
  }

  function change({ old, now, start }: Change): void {
    if (old.length === now.length) {
      old.toReversed().forEach((node, index, all) => {
        const before = all.length - 1 - index;
        changeNode(node, now[before]!, start + sizeOf(old.slice(0, before)));
      });
      return;
    }
    const written = old.findIndex((_, place) => start + sizeOf(old.slice(0, place + 1)) > head);
    const same = now.findIndex(({ textContent }) => textContent.includes(line));
    if (head < start || written < 0 || same < 0) {
      tr.replaceWith(start, start + sizeOf(old), now);
      return;
    }
    const place = start + sizeOf(old.slice(0, written));
    const end = place + old[written]!.nodeSize;
    tr.replaceWith(end, start + sizeOf(old), now.slice(same + 1));
    changeNode(old[written]!, now[same]!, place);
    tr.replaceWith(start, place, now.slice(0, same));
  }

  changesOf(tr.doc.children, next.children, 0).forEach(change);
  return tr;
}
