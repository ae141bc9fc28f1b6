import { InputRule, wrappingInputRule } from '@tiptap/core';
import { OrderedList } from '@tiptap/extension-list';
import { TextSelection, type Transaction } from '@tiptap/pm/state';
import { afterDay } from '#i18n/afterDay.ts';
import { ownDirection } from '#ui/markdown/ownDirectionPlugin.ts';
import { listAt, numberAt } from './listPosition.ts';

/** Replaces a list that has only one item with the content of that item. */
function unwrapList(tr: Transaction, position: number): void {
  const at = tr.doc.resolve(position);
  const [start, { head }] = [at.before(-2), tr.selection];
  tr.replaceWith(start, at.after(-2), at.node(-1).content);
  // The removed list and its item took up two positions before the caret.
  tr.setSelection(TextSelection.create(tr.doc, head - 2));
}

/** Turns a list into text if its only item turns out to be a date, such as "1. Mai". */
const dateToText = new InputRule({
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
});

export const NumberedList = OrderedList.extend({
  content: '(listItem | taskItem)+',
  /** Only "1." begins a list, because other numbers usually belong to dates, clauses or sums. */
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
      dateToText,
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
