/** What a translator shows in the place of a text. */
const standIns = new WeakMap<Node, ChildNode>();
/** The texts in whose place it shows that. */
const originals = new WeakMap<Node, Node[]>();

/** Whoever holds a text finds it where it was; the translator takes it up anew. */
function putBack(text: Node | null): void {
  const standIn = text && standIns.get(text);
  if (standIn) standIn.replaceWith(...originals.get(standIn)!);
}

/** A text that is not shown is still written to. */
const writing = new MutationObserver((changes) => {
  for (const { target } of changes) if (!target.isConnected) putBack(target);
});

/** Notes what a translator has just put in the place of texts, or of its own earlier words. */
export function noteTranslations(changes: MutationRecord[]): void {
  const added = changes.flatMap(({ addedNodes }) => [...addedNodes]);
  const words = new Set<Node | null>(added.filter(({ nodeName }) => nodeName === 'FONT'));
  changes.forEach(({ target, addedNodes, removedNodes, previousSibling, nextSibling }, index) => {
    if (removedNodes.length === 0) return;
    const near = [...addedNodes, previousSibling, nextSibling];
    const next = changes[index + 1];
    if (next?.target === target) near.push(...next.addedNodes);
    const found = near.filter((node) => words.has(node)) as ChildNode[];
    const standIn = found.find((node) => !originals.has(node)) ?? found[0];
    if (!standIn) return;
    for (const text of [...removedNodes].flatMap((node) => originals.get(node) ?? node)) {
      // It changes within what stands for it.
      if (standIns.get(text)?.contains(target)) continue;
      standIns.set(text, standIn);
      originals.set(standIn, [...(originals.get(standIn) ?? []), text]);
      writing.observe(text, { characterData: true });
    }
  });
}

/** The translator has shown the original again, and with it a text of its own. */
const isLost = (text: Node, parent: Node) => standIns.has(text) && text.parentNode !== parent;

const { appendChild, insertBefore, removeChild } = Node.prototype;

Node.prototype.appendChild = function append<Child extends Node>(this: Node, child: Child): Child {
  putBack(child);
  return appendChild.call(this, child) as Child;
};

Node.prototype.insertBefore = function insert<Child extends Node>(
  this: Node,
  child: Child,
  next: Node | null,
): Child {
  putBack(child);
  putBack(next);
  return insertBefore.call(this, child, next && isLost(next, this) ? null : next) as Child;
};

Node.prototype.removeChild = function remove<Child extends Node>(this: Node, child: Child): Child {
  putBack(child);
  return isLost(child, this) ? child : (removeChild.call(this, child) as Child);
};
