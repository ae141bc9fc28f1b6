/** Marked words, code, links and addresses. */
const markdownInLine = /[\\`*_[\]<>&~@]|www\.|:\/\//i;
/** Headings, lists, tables, indented code and paragraphs. */
const markdownBlocks = /[#|]|^\s*(?:[-+=]|\d+[.)])|^\s{4}|\n\s*\n/m;

/** Whether Markdown would leave a statement as it is. Most are such, and reading them as Markdown takes long. */
export const isPlainStatement = (text: string): boolean => !markdownInLine.test(text);

export const isPlainParagraph = (text: string): boolean =>
  isPlainStatement(text) && !markdownBlocks.test(text);
