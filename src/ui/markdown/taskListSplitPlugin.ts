/*
 * Cuts unordered lists in a Markdown tree into runs of neighbouring items of one kind, without
 * changing the order of the items.
 */
import { replaceChildren, type TreeNode } from './tree.ts';

interface ListNode extends TreeNode {
  ordered?: boolean | null;
  checked?: boolean | null;
}

const isTask = (item?: ListNode) => typeof item?.checked === 'boolean';

/** Splits a list with tasks and plain items into separate lists. */
export const taskListSplitPlugin = () => (tree: TreeNode) =>
  replaceChildren(tree, (node: ListNode) =>
    node.type === 'list' && !node.ordered ? splitByKind(node) : [node],
  );

function splitByKind(list: ListNode): ListNode[] {
  const lists: ListNode[] = [];
  for (const item of list.children!) {
    const items = lists.at(-1)?.children;
    // Only the latest list is compared, so task, plain, task gives three lists.
    if (items && isTask(items[0]) === isTask(item)) items.push(item);
    else lists.push({ ...list, children: [item] });
  }
  return lists;
}
