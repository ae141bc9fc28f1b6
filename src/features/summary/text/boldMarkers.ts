import { replaceChildren, textNode, type TreeNode } from '#ui/markdown/tree.ts';

/** Stands for a space that is added beside bold text, because Markdown needs one there. */
const spacer = ' \u{E000} ';

const unbalanced = /(?<!\*)\*\*\*([^*\n]+?)\*\*(?!\*)/g;
const bold = /(?<!\*)\*\*[^*\n]+?\*\*(?!\*)/g;
const endsInLetter = /[\p{L}\p{N}]$/u;
const beginsWithLetter = /^[\p{L}\p{N}]/u;

/**
 * Adds spaces around bold text that touches other letters, as in Chinese and Japanese. Otherwise Markdown would show
 * the asterisks.
 */
export function normalizeBoldMarkers(text: string): string {
  const balanced = text.replaceAll(unbalanced, '**$1**');
  return balanced.replaceAll(bold, (pair, offset: number) => {
    const end = offset + pair.length;
    // Some rare letters consist of two UTF-16 units, so look at two units on each side.
    const before = balanced.slice(Math.max(0, offset - 2), offset);
    const after = balanced.slice(end, end + 2);
    return `${endsInLetter.test(before) ? spacer : ''}${pair}${beginsWithLetter.test(after) ? spacer : ''}`;
  });
}

/** Removes the spaces that `normalizeBoldMarkers` has added, after Markdown was parsed. */
export const stripBoldSpacers = () => (tree: TreeNode) =>
  replaceChildren(tree, (node) =>
    node.value === undefined
      ? [node]
      : [{ ...node, ...textNode(node.value.replaceAll(spacer, '')), type: node.type }],
  );
