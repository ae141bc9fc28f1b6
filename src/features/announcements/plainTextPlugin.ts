import { replaceChildren, type TreeNode } from '#ui/markdown/tree.ts';

const leftOut = ['html', 'image'];

/** Leaves out raw HTML and pictures. */
export const plainTextPlugin = () => (tree: TreeNode) =>
  replaceChildren(tree, (child) => (leftOut.includes(child.type) ? [] : [child]));
