import { Extension, InputRule } from '@tiptap/core';
import { ListItem, OrderedList, TaskItem, TaskList } from '@tiptap/extension-list';
import { RepeatedMarkers } from './repeatedMarkers.ts';

/** An item may begin with code. */
const Item = ListItem.extend({ content: 'block+' });

const NumberedList = OrderedList.extend({ content: '(listItem | taskItem)+' });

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

/** Who writes the sign of each item by hand has it already from the line before, and means no list inside the item. */
const RepeatedSigns = Extension.create({
  name: 'repeatedSigns',
  priority: 200,
  addInputRules: () =>
    Object.entries({ bulletList: /^[-+*]\s$/, orderedList: /^\d+\.\s$/ }).map(
      ([list, find]) =>
        new InputRule({
          find,
          handler({ state, range }) {
            const { $from } = state.selection;
            const isRepeated = $from.depth > 2 && $from.node(-2).type.name === list;
            if (!isRepeated || $from.index(-1) > 0) return null;
            state.tr.delete(range.from, range.to);
            return undefined;
          },
        }),
    ),
});

export const lists = [
  RepeatedSigns,
  Item,
  // Before the numbered list: a typed "[ ]" takes the first list that has room for a task.
  TaskList,
  NumberedList,
  TaskItem.configure({ nested: true, a11y: { checkboxLabel } }),
  Spread,
  RepeatedMarkers,
];
