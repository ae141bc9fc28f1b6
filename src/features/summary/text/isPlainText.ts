const markdownCharacters = /[\\`*_[\]<>&#]/;
/** Lists, underlined headings, indented code and paragraphs. */
const markdownLines = /^\s*(?:[-+=]|\d+[.)])|^\s{4}|\n\s*\n/m;

/** Whether Markdown would leave a text as it is. Most statements are such, and reading them as Markdown takes long. */
export const isPlainText = (text: string): boolean =>
  !markdownCharacters.test(text) && !markdownLines.test(text);

/** Bare addresses, struck words and tables. */
const extendedCharacters = /www\.|:\/\/|[@~|]/i;

/** The same where Markdown also finds links, struck words and tables in a text, as it does outside of a line. */
export const isPlainParagraph = (text: string): boolean =>
  isPlainText(text) && !extendedCharacters.test(text);
