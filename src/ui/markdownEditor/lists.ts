import { Extension, InputRule, wrappingInputRule } from '@tiptap/core';
import { ListItem, OrderedList, TaskItem, TaskList } from '@tiptap/extension-list';
import { Fragment, type Node, type ResolvedPos } from '@tiptap/pm/model';
import { TextSelection, type Transaction } from '@tiptap/pm/state';
import { afterDay } from '#i18n/afterDay.ts';
import { ownDirection } from '#ui/markdown/ownDirectionPlugin.ts';

/** The list of the item whose first line a place is in. */
const listAt = (place: ResolvedPos): Node | undefined =>
  place.depth > 2 && place.index(-1) === 0 ? place.node(-2) : undefined;

/** The number before the line that a place is in, if it begins a numbered item. */
export function numberAt(place: ResolvedPos): number | undefined {
  const list = listAt(place);
  return list?.type.name === 'orderedList' ? list.attrs.start + place.index(-2) : undefined;
}

/** Whoever types the sign of the next item too means that item, not a list inside it. */
const RepeatedBullets = Extension.create({
  name: 'repeatedBullets',
  // Before the lists.
  priority: 200,
  addInputRules: () => [
    new InputRule({
      find: /^\s*[-+*]\s$/,
      handler({ state, range }) {
        const place = state.doc.resolve(range.from);
        const isItem = ['bulletList', 'taskList'].includes(listAt(place)?.type.name ?? '');
        if (isItem) state.tr.delete(range.from, range.to);
        return isItem ? undefined : null;
      },
    }),
  ],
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
        const item = listAt(place) && place.node(-1).type.name;
        if (!['listItem', 'taskItem'].includes(item ?? '')) return null;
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

/** Makes the text of its only item of a list. */
function takeListAway(tr: Transaction, place: number): void {
  const at = tr.doc.resolve(place);
  const [start, { head }] = [at.before(-2), tr.selection];
  tr.replaceWith(start, at.after(-2), at.node(-1).content);
  // The list and its item began before the line.
  tr.setSelection(TextSelection.create(tr.doc, head - 2));
}

const NumberedList = OrderedList.extend({
  content: '(listItem | taskItem)+',
  /**
   * Only "1." begins a list, as other numbers are those of days, clauses and sums. An item loses no number but the one
   * that stands before it anyway, and gets it back where another or a month follows, as in "1. 1. 2026" and "1. Mai".
   */
  addInputRules() {
    const { type } = this;
    const beginList = wrappingInputRule({ find: /^1\.\s$/, type, joinPredicate: () => false });
    /** Where a typed number was taken for that of an item last. */
    let taken: number | undefined;
    return [
      new InputRule({
        find: /^[\d.\s]*[^\d.\s]+$/,
        // What follows them is no date.
        handler() {
          taken = undefined;
          return null;
        },
      }),
      new InputRule({
        find: /^[^\d.\s]+[.\s]$/,
        handler({ state: { doc, tr }, range: { from, to }, match: [month] }) {
          const place = doc.resolve(from);
          const number = numberAt(place);
          if (!number || listAt(place)!.childCount > 1 || !afterDay.test(month)) return null;
          // A return key that has changed a line begins no other by itself.
          if (month.endsWith('\n')) tr.split(to);
          tr.insertText(`${number}. `, from);
          takeListAway(tr, from);
          return undefined;
        },
      }),
      new InputRule({
        find: /^(\d+)\.[^\S\n]$/,
        handler(props) {
          const { state, range, match } = props;
          const { doc, tr } = state;
          const place = doc.resolve(range.from);
          const number = numberAt(place);
          if (number === undefined) {
            if (match[1] !== '1') return null;
            // Into the item of the list.
            taken = range.from + 2;
            return beginList.handler(props);
          }
          if (taken === range.from) {
            tr.insertText(`${number}. `, range.from);
            if (listAt(place)!.childCount === 1) takeListAway(tr, range.from);
            taken = undefined;
          } else if (Number(match[1]) === number) {
            tr.delete(range.from, range.to);
            taken = range.from;
          }
          return undefined;
        },
      }),
    ];
  },
  // The package reads letters and a dot as Roman numbers.
  addProseMirrorPlugins: () => [],
}).configure({ HTMLAttributes: ownDirection });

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
  RepeatedBullets,
  TypedTask,
];
