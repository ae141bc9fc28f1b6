import { Extension, markInputRule } from '@tiptap/core';
import { Plugin } from '@tiptap/pm/state';

/**
 * What is typed around a text to mark it, right behind a blank. Chinese and Japanese words have none between them, so that
 * signs which mean nothing else may follow them directly.
 */
const marks: [name: string, find: RegExp][] = [
  ['bold', /(?<=^|[\s\u0080-\uffff])\*\*([^*\s](?:[^*]*[^*\s])?)\*\*$/],
  ['strike', /(?<=^|[\s\u0080-\uffff])~~([^~\s](?:[^~]*[^~\s])?)~~$/],
  ['italic', /(?<=^|\s)\*([^*\s](?:[^*]*[^*\s])?)\*$/],
  ['bold', /(?<=^|\s)__([^_\s](?:[^_]*[^_\s])?)__$/],
  ['italic', /(?<=^|\s)_([^_\s](?:[^_]*[^_\s])?)_$/],
  // Within a word it stands for an apostrophe.
  ['code', /(?<![`\p{Script=Latin}\p{N}])`([^`]+)`$/u],
];

/** The letters on both sides of a sign that has marked something, where it belongs to a word or a code: "*21*0171". */
const goesOn: Record<string, RegExp> = { _: /^.[\p{L}\p{N}]/u, '*': /^\p{N}{2}/u };

/** Marks are typed as in Markdown: a sign with a blank inside it means nothing. */
export const TypedMarks = Extension.create({
  name: 'typedMarks',
  addInputRules() {
    return marks.map(([name, find]) =>
      markInputRule({ find, type: this.editor.schema.marks[name]! }),
    );
  },
  addProseMirrorPlugins() {
    const { editor } = this;
    /** The sign that was typed just now, if it has marked something. */
    const markedBy = (): string =>
      editor.state.plugins
        .filter(({ spec }) => spec.isInputRules)
        .map((plugin) => plugin.getState(editor.state)?.text ?? '')
        .join('');
    return [
      new Plugin({
        props: {
          handleTextInput({ state }, from, _to, text) {
            const before = state.doc.textBetween(from - 1, from);
            if (!goesOn[markedBy()]?.test(before + text)) return false;
            editor.commands.undoInputRule();
            editor.view.dispatch(editor.state.tr.insertText(text).scrollIntoView());
            return true;
          },
        },
      }),
    ];
  },
});
