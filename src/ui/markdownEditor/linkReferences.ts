/*
 * Turns Markdown references into direct links and images, so that a block no longer depends on
 * definitions elsewhere. The tree is first read completely, because a definition may come after
 * its reference and is removed during the replacement.
 */
import type { Definition, Nodes, Root } from 'mdast';
import { replaceChildren, type TreeNode } from '#ui/markdown/tree.ts';

type Reference = Extract<Nodes, { type: 'linkReference' | 'imageReference' }>;

function* nodesOf(node: Nodes): Generator<Nodes> {
  yield node;
  if ('children' in node) for (const child of node.children) yield* nodesOf(child);
}

const isReference = (node: Nodes): node is Reference =>
  node.type === 'linkReference' || node.type === 'imageReference';

export const hasReferences = (node: Nodes): boolean => [...nodesOf(node)].some(isReference);

/**
 * Gives each link its address if the address is defined elsewhere in the text. Then removes the definitions that are
 * used.
 */
export function resolveReferences(root: Root): void {
  const nodes = [...nodesOf(root)];
  const used = new Set(nodes.filter(isReference).map(({ identifier }) => identifier));
  const definitions = new Map<string, Definition>();
  // The first definition of an identifier wins, as in CommonMark.
  for (const node of nodes)
    if (node.type === 'definition' && !definitions.has(node.identifier))
      definitions.set(node.identifier, node);

  replaceChildren(root as TreeNode, (child) => {
    const node = child as Nodes;
    // Drops duplicates of a used definition too, but keeps unused ones in the text.
    if (node.type === 'definition' && used.has(node.identifier)) return [];
    if (!isReference(node)) return [child];
    // Relies on the parser, which creates a reference only if its definition exists.
    const { url, title } = definitions.get(node.identifier)!;
    const type = node.type === 'linkReference' ? 'link' : 'image';
    const resolved = { ...node, type, url, title };
    return [resolved];
  });
}
