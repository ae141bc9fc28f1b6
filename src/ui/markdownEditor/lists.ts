import { Extension, InputRule, wrappingInputRule } from '@tiptap/core';
import { ListItem, OrderedList, TaskItem, TaskList } from '@tiptap/extension-list';
import { Fragment, type Node, type ResolvedPos } from '@tiptap/pm/model';
import { TextSelection, type Transaction } from '@tiptap/pm/state';
import { afterDay } from '#i18n/afterDay.ts';
import { ownDirection } from '#ui/markdown/ownDirectionPlugin.ts';

/** Returns the list around a position, if the position is in the first line of a list item. */
const listAt = (position: ResolvedPos): Node | undefined =>
  position.depth > 2 && position.index(-1) === 0 ? position.node(-2) : undefined;

/** Returns the number of a list item, if the position is in its first line. */
export function numberAt(position: ResolvedPos): number | undefined {
  const list = listAt(position);
  return list?.type.name === 'orderedList' ? list.attrs.start + position.index(-2) : undefined;
}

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
const TypedTask = Extension.create({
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

/** Allows a list item to begin with any block, such as code. By default, an item must begin with a paragraph. */
const Item = ListItem.extend({ content: 'block+' });

/** Replaces a list that has only one item with the content of that item. */
function unwrapList(tr: Transaction, position: number): void {
  const at = tr.doc.resolve(position);
  const [start, { head }] = [at.before(-2), tr.selection];
  tr.replaceWith(start, at.after(-2), at.node(-1).content);
  // The removed list and its item took up two positions before the caret.
  tr.setSelection(TextSelection.create(tr.doc, head - 2));
}

const NumberedList = OrderedList.extend({
  content: '(listItem | taskItem)+',
  /**
   * Only "1." begins a list, because other numbers usually belong to dates, clauses or sums. If the line turns out to
   * be a date, such as "1. Mai", it becomes text again.
   */
  addInputRules() {
    const { type } = this;
    const beginList = wrappingInputRule({ find: /^1\.\s$/, type, joinPredicate: () => false });
    /** Position of the last typed number that was removed, because the list shows the number. */
    let removedAt: number | undefined;
    return [
      new InputRule({
        find: /^[\d.\s]*[^\d.\s]+$/,
        // After a word, the next number isn't part of a date.
        handler() {
          removedAt = undefined;
          return null;
        },
      }),
      new InputRule({
        find: /^[^\d.\s]+[.\s]$/,
        handler({ state: { doc, tr }, range: { from, to }, match: [month] }) {
          const position = doc.resolve(from);
          const number = numberAt(position);
          if (!number || listAt(position)!.childCount > 1 || !afterDay.test(month)) return null;
          // If this rule was triggered by Enter, the editor doesn't add a new line itself.
          if (month.endsWith('\n')) tr.split(to);
          tr.insertText(`${number}. `, from);
          unwrapList(tr, from);
          return undefined;
        },
      }),
      new InputRule({
        find: /^(\d+)\.[^\S\n]$/,
        handler(props) {
          const { state, range, match } = props;
          const { doc, tr } = state;
          const position = doc.resolve(range.from);
          const number = numberAt(position);
          if (number === undefined) {
            if (match[1] !== '1') return null;
            // The line is now inside a list and an item, which take up two positions before the caret.
            removedAt = range.from + 2;
            return beginList.handler(props);
          }
          if (removedAt === range.from) {
            tr.insertText(`${number}. `, range.from);
            if (listAt(position)!.childCount === 1) unwrapList(tr, range.from);
            removedAt = undefined;
          } else if (Number(match[1]) === number) {
            tr.delete(range.from, range.to);
            removedAt = range.from;
          }
          return undefined;
        },
      }),
    ];
  },
  // Turn off the plugin of the library that reads a letter and a dot, as in "M. Dupont", as a Roman number.
  addProseMirrorPlugins: () => [],
}).configure({ HTMLAttributes: ownDirection });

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
