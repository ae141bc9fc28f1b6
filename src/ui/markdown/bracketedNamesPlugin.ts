import { replaceChildren, textNode, type TreeNode } from './tree.ts';

interface NamedNode extends TreeNode {
  identifier?: string;
  url?: string;
  position?: { start: { offset: number }; end: { offset: number } };
}

const named = ['definition', 'linkReference', 'imageReference'];

/** Where links lead, and what is written behind a comment: "[//]: # (a comment)". */
const address = /^$|[/#]|\.[a-z]{2}|^[a-z][a-z\d+.-]*:./i;

/** Leaves "[Anna]: hello" as it is written: Markdown takes the word for the address of a link, which nobody sees. */
export const bracketedNamesPlugin = () => (tree: TreeNode, source: { toString(): string }) => {
  const text = source.toString();
  if (!text.includes(']:')) return;
  const names = new Set<string>();
  const links = new Set<string>();
  replaceChildren(tree, (node: NamedNode) => {
    const { type, identifier = '', url = '', position } = node;
    if (type === 'definition' && !address.test(url)) names.add(identifier);
    if (type.endsWith('Reference') && text[position!.end.offset] !== ':') links.add(identifier);
    return [node];
  });
  replaceChildren(tree, (node: NamedNode) => {
    const { type, identifier = '', position } = node;
    if (!named.includes(type) || !names.has(identifier) || links.has(identifier)) return [node];
    const words = textNode(text.slice(position!.start.offset, position!.end.offset));
    return [type === 'definition' ? { ...node, type: 'paragraph', children: [words] } : words];
  });
};
