import { replaceChildren, textNode, type TreeNode } from './tree.ts';

interface NamedNode extends TreeNode {
  identifier?: string;
  url?: string;
  position?: { start: { offset: number }; end: { offset: number } };
}

const named = ['definition', 'linkReference', 'imageReference'];

/** Matches addresses of links, and also the "#" of a Markdown comment such as "[//]: # (a comment)". */
const address = /^$|[/#]|\.[a-z]{2}|^[a-z][a-z\d+.-]*:./i;

/** Shows "[Anna]: hello" as it is written. Markdown reads such a line as the address of a link, and shows nothing. */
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
