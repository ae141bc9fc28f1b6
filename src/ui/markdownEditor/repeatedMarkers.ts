import { Extension, InputRule } from '@tiptap/core';

/** What begins an item where somebody writes Markdown by hand, and the lists that write it by themselves. */
const markers: [typed: RegExp, lists: string[]][] = [
  [/^\s*[-+*]\s$/, ['bulletList', 'taskList']],
  [/^\d+\.\s$/, ['orderedList']],
];

/** Whoever types the marker of the next item too means that item, not a list inside it. */
export const RepeatedMarkers = Extension.create({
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
