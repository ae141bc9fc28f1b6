import type { TreeNode } from './tree.ts';

const isCheckbox = (node?: TreeNode & { tagName?: string }) => node?.tagName === 'input';

/** Removes the space between the checkbox of a task and its text, because the style sheet sets the distance. */
export const checkboxSpacePlugin = () => removeSpaces;

function removeSpaces(parent: TreeNode): void {
  parent.children = parent.children?.filter(
    ({ type, value }, index, siblings) =>
      !(type === 'text' && value === ' ' && isCheckbox(siblings[index - 1])),
  );
  parent.children?.forEach(removeSpaces);
}
