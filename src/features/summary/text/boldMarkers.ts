import { replaceChildren, textNode, type TreeNode } from '../markdown/tree.ts';

/** Stands for the blank that Markdown wants beside a bold text, where the text has none. */
const spacer = ' \u{E000} ';

const unbalanced = /(?<!\*)\*\*\*([^*\n]+?)\*\*(?!\*)/g;
const bold = /(?<!\*)\*\*[^*\n]+?\*\*(?!\*)/g;
const isLetter = (character?: string): boolean => /[\p{L}\p{N}]/u.test(character ?? '');

/** Makes bold text readable for Markdown also where it touches the letters around it, as in Chinese and Japanese. */
export function normalizeBoldMarkers(text: string): string {
  const balanced = text.replaceAll(unbalanced, '**$1**');
  return balanced.replaceAll(bold, (pair, offset: number) => {
    const before = isLetter(balanced[offset - 1]) ? spacer : '';
    const after = isLetter(balanced[offset + pair.length]) ? spacer : '';
    return before + pair + after;
  });
}

/** Takes the blanks out again before anybody sees them. */
export const stripBoldSpacers = () => (tree: TreeNode) =>
  replaceChildren(tree, (node) =>
    node.value === undefined
      ? [node]
      : [{ ...node, ...textNode(node.value.replaceAll(spacer, '')), type: node.type }],
  );
