import { Extension, InputRule } from '@tiptap/core';
import { Fragment } from '@tiptap/pm/model';
import { TextSelection, type Transaction } from '@tiptap/pm/state';
import { listAt } from './listPosition.ts';

/** Turns the plain list item at a position into a task. The items before and after it stay plain. */
function makeTask(tr: Transaction, position: number, checked: boolean): void {
  const at = tr.doc.resolve(position);
  const [item, list, index] = [at.node(-1), at.node(-2), at.index(-2)];
  const { taskItem, taskList } = tr.doc.type.schema.nodes;
  const task = taskItem!.create({ ...item.attrs, checked }, item.content);
  if (list.type.name === 'orderedList') {
    tr.replaceWith(at.before(-1), at.after(-1), task);
    tr.setSelection(TextSelection.create(tr.doc, position));
    return;
  }
  const [above, below] = [list.children.slice(0, index), list.children.slice(index + 1)].map(
    (items) => (items.length > 0 ? [list.copy(Fragment.from(items))] : []),
  );
  const start = at.before(-2);
  tr.replaceWith(start, at.after(-2), [
    ...above!,
    taskList!.create({ spread: list.attrs.spread }, task),
    ...below!,
  ]);
  // Put the caret into the first line of the task. The list, the item and the paragraph each add one position.
  tr.setSelection(TextSelection.create(tr.doc, start + (above![0]?.nodeSize ?? 0) + 3));
  if (tr.doc.resolve(start).nodeBefore?.type === taskList && index === 0) tr.join(start);
}

/**
 * Turns a list item into a task if the user types "[ ]" at its beginning. By default, this would begin a list inside
 * the item.
 */
export const TypedTask = Extension.create({
  name: 'typedTask',
  // Higher than the priority of the lists, so that this rule runs first.
  priority: 200,
  addInputRules: () => [
    new InputRule({
      find: /^\s*\[([ x]?)\]\s$/,
      handler({ state: { doc, tr }, range, match }) {
        const position = doc.resolve(range.from);
        const item = listAt(position) && position.node(-1).type.name;
        if (!['listItem', 'taskItem'].includes(item ?? '')) return null;
        const checked = match[1] === 'x';
        tr.delete(range.from, range.to);
        if (item === 'listItem') makeTask(tr, range.from, checked);
        else if (checked) tr.setNodeAttribute(position.before(-1), 'checked', checked);
        return undefined;
      },
    }),
  ],
});
