import { replaceChildren, textNode, type TreeNode } from './tree.ts';

const lines = (text: string): TreeNode[] =>
  text
    .split('\n')
    .flatMap((line, index) => (index === 0 ? [] : [{ type: 'break' }]).concat(textNode(line)));

/** Lets a new line of the source begin a new line in the document. */
export const softBreaksPlugin = () => (tree: TreeNode) =>
  replaceChildren(tree, (node) => (node.type === 'text' ? lines(node.value!) : [node]));

const numberedLine = /\n\d+[.)]\s/;

/** Lines that begin with numbers stay lines, where others of a paragraph run together. */
export const numberedLinesPlugin = () => (tree: TreeNode) =>
  replaceChildren(tree, (node) =>
    node.type === 'text' && numberedLine.test(node.value!) ? lines(node.value!) : [node],
  );
