import { Extension, InputRule } from '@tiptap/core';
import { ListItem, TaskItem, TaskList } from '@tiptap/extension-list';
import { ownDirection } from '#ui/markdown/ownDirectionPlugin.ts';
import { listAt } from './listPosition.ts';
import { NumberedList } from './numberedList.ts';
import { TypedTask } from './typedTask.ts';

/**
 * Removes a marker such as "- " that the user types at the beginning of an existing list item. By default, the marker
 * would begin a list inside the item.
 */
const RepeatedBullets = Extension.create({
  name: 'repeatedBullets',
  // Higher than the priority of the lists, so that this rule runs first.
  priority: 200,
  addInputRules: () => [
    new InputRule({
      find: /^\s*[-+*]\s$/,
      handler({ state, range }) {
        const position = state.doc.resolve(range.from);
        const isItem = ['bulletList', 'taskList'].includes(listAt(position)?.type.name ?? '');
        if (isItem) state.tr.delete(range.from, range.to);
        return isItem ? undefined : null;
      },
    }),
  ],
});

/** Allows a list item to begin with any block, such as code. By default, an item must begin with a paragraph. */
const Item = ListItem.extend({ content: 'block+' });

/** Stores whether the items of a list are separated by blank lines. */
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
  // Must be before the numbered list: a typed "[ ]" begins the first type of list that can contain a task.
  TaskList.configure({ HTMLAttributes: ownDirection }),
  NumberedList,
  TaskItem.configure({ nested: true, a11y: { checkboxLabel } }),
  Spread,
  RepeatedBullets,
  TypedTask,
];
