/** The element with the translation of each text node. */
const translations = new WeakMap<Node, ChildNode>();
/** The text nodes that each translation has replaced. */
const originals = new WeakMap<Node, Node[]>();

/**
 * Puts text nodes back in place of their translation, so that React can change them. The browser then translates them
 * again.
 */
function putBack(text: Node | null): void {
  const translation = text && translations.get(text);
  if (translation) translation.replaceWith(...originals.get(translation)!);
}

/** React also updates text nodes that a translation has replaced. Put them back, so that the user sees the new text. */
const textUpdates = new MutationObserver((changes) => {
  for (const { target } of changes) if (!target.isConnected) putBack(target);
});

/**
 * Returns the translation that has replaced the removed nodes of a change. The browser adds it beside them, in the same
 * or in the next change.
 */
function findTranslation(
  { target, addedNodes, previousSibling, nextSibling }: MutationRecord,
  nextChange: MutationRecord | undefined,
  addedTranslations: Set<Node | null>,
): ChildNode | undefined {
  const neighbours = [...addedNodes, previousSibling, nextSibling];
  if (nextChange?.target === target) neighbours.push(...nextChange.addedNodes);
  const found = neighbours.filter((node) => addedTranslations.has(node)) as ChildNode[];
  return found.find((node) => !originals.has(node)) ?? found[0];
}

/** Remembers which text nodes were replaced with a translation. */
export function noteTranslations(changes: MutationRecord[]): void {
  const added = changes.flatMap(({ addedNodes }) => [...addedNodes]);
  // Browsers put translated text into `font` elements.
  const addedTranslations = new Set<Node | null>(
    added.filter(({ nodeName }) => nodeName === 'FONT'),
  );
  changes.forEach((change, index) => {
    const { target, removedNodes } = change;
    if (removedNodes.length === 0) return;
    const translation = findTranslation(change, changes[index + 1], addedTranslations);
    if (!translation) return;
    for (const text of [...removedNodes].flatMap((node) => originals.get(node) ?? node)) {
      // Only the content of the translation has changed, so the stored element is still the right one.
      if (translations.get(text)?.contains(target)) continue;
      translations.set(text, translation);
      originals.set(translation, [...(originals.get(translation) ?? []), text]);
      textUpdates.observe(text, { characterData: true });
    }
  });
}

/**
 * Whether the user has switched back to the original language. The browser then shows a new text node instead of the
 * one that React knows.
 */
const isLost = (text: Node, parent: Node) => translations.has(text) && text.parentNode !== parent;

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
