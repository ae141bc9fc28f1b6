import { Extension, InputRule } from '@tiptap/core';
import { ListItem, OrderedList, TaskItem, TaskList } from '@tiptap/extension-list';
import { Fragment } from '@tiptap/pm/model';
import { TextSelection, type Transaction } from '@tiptap/pm/state';
import { ownDirection } from '#ui/markdown/ownDirectionPlugin.ts';

/** What begins an item where somebody writes Markdown by hand, and the lists that write it by themselves. */
const markers: [typed: RegExp, lists: string[]][] = [
  [/^\s*[-+*]\s$/, ['bulletList', 'taskList']],
  [/^\d+\.\s$/, ['orderedList']],
];

/** Whoever types the marker of the next item too means that item, not a list inside it. */
const RepeatedMarkers = Extension.create({
  name: 'repeatedMarkers',
  // Before the lists.
  priority: 200,
  addInputRules: () =>
    markers.map(
      ([find, lists]) =>
        new InputRule({
          find,
          handler({ state, range }) {
            const place = state.doc.resolve(range.from);
            const isFirstLine = place.depth > 2 && place.index(-1) === 0;
            if (!isFirstLine || !lists.includes(place.node(-2).type.name)) return null;
            state.tr.delete(range.from, range.to);
            return undefined;
          },
        }),
    ),
});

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
const TypedTask = Extension.create({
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

/** An item may begin with code. */
const Item = ListItem.extend({ content: 'block+' });

const NumberedList = OrderedList.extend({ content: '(listItem | taskItem)+' }).configure({
  HTMLAttributes: ownDirection,
});

/** Whether blank lines set the items of a list apart. */
const Spread = Extension.create({
  name: 'spread',
  addGlobalAttributes: () => [
    {
      types: ['bulletList', 'orderedList', 'taskList', 'listItem', 'taskItem'],
      attributes: { spread: { default: false, rendered: false } },
    },
  ],
});

const checkboxLabel = (node: { textContent: string }) => node.textContent;

export const lists = [
  Item,
  // Before the numbered list: a typed "[ ]" takes the first list that has room for a task.
  TaskList.configure({ HTMLAttributes: ownDirection }),
  NumberedList,
  TaskItem.configure({ nested: true, a11y: { checkboxLabel } }),
  Spread,
  RepeatedMarkers,
  TypedTask,
];
