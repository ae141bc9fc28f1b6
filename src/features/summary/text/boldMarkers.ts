import { replaceChildren, textNode, type TreeNode } from '#ui/markdown/tree.ts';

/** Stands for the blank that Markdown wants beside a bold text, where the text has none. */
const spacer = ' \u{E000} ';

const unbalanced = /(?<!\*)\*\*\*([^*\n]+?)\*\*(?!\*)/g;
const bold = /(?<!\*)\*\*[^*\n]+?\*\*(?!\*)/g;
const endsInLetter = /[\p{L}\p{N}]$/u;
const beginsWithLetter = /^[\p{L}\p{N}]/u;

/** Makes bold text readable for Markdown also where it touches the letters around it, as in Chinese and Japanese. */
export function normalizeBoldMarkers(text: string): string {
  const balanced = text.replaceAll(unbalanced, '**$1**');
  return balanced.replaceAll(bold, (pair, offset: number) => {
    const end = offset + pair.length;
    // Rare letters take up two places in a text.
    const before = balanced.slice(Math.max(0, offset - 2), offset);
    const after = balanced.slice(end, end + 2);
    return `${endsInLetter.test(before) ? spacer : ''}${pair}${beginsWithLetter.test(after) ? spacer : ''}`;
  });
}

/** Takes the blanks out again before anybody sees them. */
export const stripBoldSpacers = () => (tree: TreeNode) =>
  replaceChildren(tree, (node) =>
    node.value === undefined
      ? [node]
      : [{ ...node, ...textNode(node.value.replaceAll(spacer, '')), type: node.type }],
  );
