import { Extension, markInputRule } from '@tiptap/core';

/** What is typed around a text to mark it, right after a character of a script that has no blanks between words. */
const marks = {
  bold: /(?<=[\u0080-\uffff])\*\*([^*\s](?:[^*]*[^*\s])?)\*\*$/,
  strike: /(?<=[\u0080-\uffff])~~([^~\s](?:[^~]*[^~\s])?)~~$/,
  code: /(?<=[\u0080-\uffff])`([^`\s](?:[^`]*[^`\s])?)`$/,
};

/** The rules of the framework want a blank before the mark, which Chinese and Japanese text never has. */
export const CjkInlineMarkdown = Extension.create({
  name: 'cjkInlineMarkdown',
  addInputRules() {
    return Object.entries(marks).map(([name, find]) =>
      markInputRule({ find, type: this.editor.schema.marks[name]! }),
    );
  },
});
