import { holdsBlocks, replaceChildren, textNode, type TreeNode } from './tree.ts';

const lines = (text: string): TreeNode[] =>
  text
    .split('\n')
    .flatMap((line, index) => (index === 0 ? [] : [{ type: 'break' }]).concat(textNode(line)));

/** Shows each line of the source as a line, although Markdown joins the lines of a paragraph. HTML is shown as text. */
export const softBreaksPlugin = () => (tree: TreeNode) =>
  replaceChildren(tree, (node, parent) => {
    if (node.type === 'text') return lines(node.value!);
    if (node.type !== 'html' || !holdsBlocks(parent)) return [node];
    return [{ type: 'paragraph', children: lines(node.value!.trimEnd()) }];
  });

const numberedLine = /\n\d+[.)]\s/;

/** Keeps the line breaks of a paragraph if one of its lines begins with a number. Markdown would join the lines. */
export const numberedLinesPlugin = () => (tree: TreeNode) =>
  replaceChildren(tree, (node) =>
    node.type === 'text' && numberedLine.test(node.value!) ? lines(node.value!) : [node],
  );
