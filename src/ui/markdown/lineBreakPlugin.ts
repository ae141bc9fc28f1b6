import { replaceChildren, type TreeNode } from './tree.ts';

const lineBreak = /^<br\s*\/?>$/i;

/** Reads "<br>" as the new line that it stands for: the cell of a table has no other way to begin one. */
export const lineBreakPlugin = () => (tree: TreeNode) =>
  replaceChildren(tree, (node) =>
    node.type === 'html' && lineBreak.test(node.value!) ? [{ type: 'break' }] : [node],
  );
