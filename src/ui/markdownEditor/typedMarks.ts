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

/** Marks are typed as in Markdown: a sign with a blank inside it means nothing, nor does an underscore within a word. */
export const TypedMarks = Extension.create({
  name: 'typedMarks',
  addInputRules() {
    return marks.map(([name, find]) =>
      markInputRule({ find, type: this.editor.schema.marks[name]! }),
    );
  },
  addProseMirrorPlugins() {
    const { editor } = this;
    /** Whether an underscore that was typed just now has marked something. */
    const hasMarked = () =>
      editor.state.plugins.some(
        (plugin) => plugin.spec.isInputRules && plugin.getState(editor.state)?.text === '_',
      );
    return [
      new Plugin({
        props: {
          handleTextInput(_view, _from, _to, text) {
            if (!/^[\p{L}\p{N}]/u.test(text) || !hasMarked()) return false;
            editor.commands.undoInputRule();
            editor.view.dispatch(editor.state.tr.insertText(text).scrollIntoView());
            return true;
          },
        },
      }),
    ];
  },
});
