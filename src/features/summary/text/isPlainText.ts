/** Characters of Markdown within a line: emphasis, code, links and addresses. */
const markdownInLine = /[\\`*_[\]<>&~@]|www\.|:\/\//i;
/** Signs of Markdown blocks: headings, lists, tables, indented code and several paragraphs. */
const markdownBlocks = /[#|]|^\s*(?:[-+=]|\d+[.)])|^\s{4}|\n\s*\n/m;

/** Whether a statement contains no Markdown. Most statements don't, so they need no parsing, which is slow. */
export const isPlainStatement = (text: string): boolean => !markdownInLine.test(text);

export const isPlainParagraph = (text: string): boolean =>
  isPlainStatement(text) && !markdownBlocks.test(text);
