import { Extension, InputRule } from '@tiptap/core';
import { Fragment } from '@tiptap/pm/model';
import { TextSelection, type Transaction } from '@tiptap/pm/state';

/** Makes a task of the plain item that begins at a place. The items around it stay what they are. */
function makeTask(tr: Transaction, place: number, checked: boolean): void {
  const at = tr.doc.resolve(place);
  const [item, list, index] = [at.node(-1), at.node(-2), at.index(-2)];
  const { taskItem, taskList } = tr.doc.type.schema.nodes;
  const task = taskItem!.create({ ...item.attrs, checked }, item.content);
  if (list.type.name === 'orderedList') {
    tr.replaceWith(at.before(-1), at.after(-1), task);
    tr.setSelection(TextSelection.create(tr.doc, place));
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
  // Into the line of the item of the list.
  tr.setSelection(TextSelection.create(tr.doc, start + (above![0]?.nodeSize ?? 0) + 3));
  if (tr.doc.resolve(start).nodeBefore?.type === taskList && index === 0) tr.join(start);
}

/** A "[ ]" that is typed behind the marker of an item makes a task of that item, not a list inside it. */
export const TypedTask = Extension.create({
  name: 'typedTask',
  // Before the lists.
  priority: 200,
  addInputRules: () => [
    new InputRule({
      find: /^\s*\[([ x]?)\]\s$/,
      handler({ state: { doc, tr }, range, match }) {
        const place = doc.resolve(range.from);
        const isFirstLine = place.depth > 2 && place.index(-1) === 0;
        const item = isFirstLine ? place.node(-1).type.name : '';
        if (!['listItem', 'taskItem'].includes(item)) return null;
        const checked = match[1] === 'x';
        tr.delete(range.from, range.to);
        if (item === 'listItem') makeTask(tr, range.from, checked);
        else if (checked) tr.setNodeAttribute(place.before(-1), 'checked', checked);
        return undefined;
      },
    }),
  ],
});
