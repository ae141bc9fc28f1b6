import { isBoldBesideLetters } from './boldBesideLetters.ts';
import { replaceChildren, textNode, type TreeNode } from './tree.ts';

interface PlacedNode extends TreeNode {
  position?: { start: { offset?: number }; end: { offset?: number } };
}

const literalBold = /(?<!\*)\*\*([^*]+)\*\*(?!\*)/g;

/**
 * Makes text bold if its asterisks are between a letter and a punctuation mark. Markdown alone doesn't, see
 * `isBoldBesideLetters`.
 */
export const cjkBoldPlugin = () => (tree: TreeNode, source: { toString(): string }) => {
  const text = source.toString();
  replaceChildren(tree, (node) => (isAsWritten(node, text) ? withBold(node.value!) : [node]));
};

/**
 * Whether the source of a text node contains no escapes and no entities. Asterisks next to an escape or entity are
 * meant as text.
 */
function isAsWritten({ type, value, position }: PlacedNode, source: string): boolean {
  if (type !== 'text' || !value) return false;
  return source.slice(position?.start.offset, position?.end.offset) === value;
}

function withBold(text: string): TreeNode[] {
  const nodes: TreeNode[] = [];
  let end = 0;
  for (const { 0: match, 1: inside = '', index } of text.matchAll(literalBold)) {
    if (!isBoldBesideLetters(inside)) continue;
    const words = textNode(inside.trim());
    nodes.push(textNode(text.slice(end, index)), { type: 'strong', children: [words] });
    end = index + match.length;
  }
  return [...nodes, textNode(text.slice(end))];
}
