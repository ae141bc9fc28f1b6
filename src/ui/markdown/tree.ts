/** What the tree of a text and the tree of its elements have in common. */
export interface TreeNode {
  type: string;
  value?: string;
  children?: TreeNode[];
}

const blockParents = ['root', 'blockquote', 'listItem', 'footnoteDefinition'];

/** Whether paragraphs stand in a node, and not words. */
export const holdsBlocks = ({ type }: TreeNode): boolean => blockParents.includes(type);

export const textNode = (value: string): TreeNode => ({ type: 'text', value });

/** Puts other nodes in the place of the children of a node, and of theirs before them. */
export function replaceChildren(
  parent: TreeNode,
  replace: (child: TreeNode, parent: TreeNode) => readonly TreeNode[],
): void {
  if (!parent.children) return;
  parent.children = parent.children.flatMap((child) => {
    replaceChildren(child, replace);
    return replace(child, parent);
  });
}
