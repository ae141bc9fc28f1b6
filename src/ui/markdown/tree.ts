/** The common properties of nodes in a Markdown tree and in an HTML tree. */
export interface TreeNode {
  type: string;
  value?: string;
  children?: TreeNode[];
}

const blockParents = ['root', 'blockquote', 'listItem', 'footnoteDefinition'];

/** Whether a node contains blocks, such as paragraphs, and not text. */
export const holdsBlocks = ({ type }: TreeNode): boolean => blockParents.includes(type);

export const textNode = (value: string): TreeNode => ({ type: 'text', value });

/** Replaces all nodes below a parent with the results of `replace`, beginning with the innermost nodes. */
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
