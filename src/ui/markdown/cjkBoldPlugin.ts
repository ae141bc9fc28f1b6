import { isBoldBesideLetters } from './boldBesideLetters.ts';
import { replaceChildren, textNode, type TreeNode } from './tree.ts';

interface PlacedNode extends TreeNode {
  position?: { start: { offset?: number }; end: { offset?: number } };
}

const literalBold = /(?<!\*)\*\*([^*]+)\*\*(?!\*)/g;

/** Makes text bold whose asterisks stand between a letter and a punctuation mark. */
export const cjkBoldPlugin = () => (tree: TreeNode, source: { toString(): string }) => {
  const text = source.toString();
  replaceChildren(tree, (node) => (isAsWritten(node, text) ? withBold(node.value!) : [node]));
};

/** Text with escapes or entities in it says that its asterisks are meant. */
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
