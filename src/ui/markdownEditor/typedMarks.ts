import { Extension, markInputRule } from '@tiptap/core';
import { Plugin } from '@tiptap/pm/state';

/**
 * Match formatting that the user types after a space, such as "**bold**". "**" and "~~" may also follow a Chinese or
 * Japanese letter, because these languages have no spaces between words.
 */
const marks: [name: string, find: RegExp][] = [
  ['bold', /(?<=^|[\s\u0080-\uffff])\*\*([^*\s](?:[^*]*[^*\s])?)\*\*$/],
  ['strike', /(?<=^|[\s\u0080-\uffff])~~([^~\s](?:[^~]*[^~\s])?)~~$/],
  ['italic', /(?<=^|\s)\*([^*\s](?:[^*]*[^*\s])?)\*$/],
  ['bold', /(?<=^|\s)__([^_\s](?:[^_]*[^_\s])?)__$/],
  ['italic', /(?<=^|\s)_([^_\s](?:[^_]*[^_\s])?)_$/],
  // Inside a word, people type a backtick as an apostrophe.
  ['code', /(?<![`\p{Script=Latin}\p{N}])`([^`]+)`$/u],
];

/**
 * For each formatting character, a pattern for the two characters around it. If the pattern matches, the formatting
 * character is part of a word or number, as in "*21*0171".
 */
const goesOn: Record<string, RegExp> = { _: /^.[\p{L}\p{N}]/u, '*': /^\p{N}{2}/u };

/** Formats text while the user types Markdown. */
export const TypedMarks = Extension.create({
  name: 'typedMarks',
  addInputRules() {
    return marks.map(([name, find]) =>
      markInputRule({ find, type: this.editor.schema.marks[name]! }),
    );
  },
  addProseMirrorPlugins() {
    const { editor } = this;
    /** Returns the character that was just typed, if it has formatted some text. */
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
