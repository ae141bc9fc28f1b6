import { holdsBlocks, replaceChildren, textNode, type TreeNode } from './tree.ts';

const lines = (text: string): TreeNode[] =>
  text
    .split('\n')
    .flatMap((line, index) => (index === 0 ? [] : [{ type: 'break' }]).concat(textNode(line)));

/** Lets a new line of the source begin a new line in the document. HTML is read as it is written. */
export const softBreaksPlugin = () => (tree: TreeNode) =>
  replaceChildren(tree, (node, parent) => {
    if (node.type === 'text') return lines(node.value!);
    if (node.type !== 'html' || !holdsBlocks(parent)) return [node];
    return [{ type: 'paragraph', children: lines(node.value!) }];
  });

const numberedLine = /\n\d+[.)]\s/;

/** Lines that begin with numbers stay lines, where others of a paragraph run together. */
export const numberedLinesPlugin = () => (tree: TreeNode) =>
  replaceChildren(tree, (node) =>
    node.type === 'text' && numberedLine.test(node.value!) ? lines(node.value!) : [node],
  );
