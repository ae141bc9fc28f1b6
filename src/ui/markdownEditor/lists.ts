import { Extension } from '@tiptap/core';
import { ListItem, OrderedList, TaskItem, TaskList } from '@tiptap/extension-list';
import { RepeatedMarkers } from './repeatedMarkers.ts';
import { TypedTask } from './typedTask.ts';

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

export const lists = [
  Item,
  // Before the numbered list: a typed "[ ]" takes the first list that has room for a task.
  TaskList,
  NumberedList,
  TaskItem.configure({ nested: true, a11y: { checkboxLabel } }),
  Spread,
  RepeatedMarkers,
  TypedTask,
];
