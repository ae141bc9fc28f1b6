const markdownCharacters = /[\\`*_[\]<>&#]/;
/** Lists, underlined headings, indented code and paragraphs. */
const markdownLines = /^\s*(?:[-+=]|\d+[.)])|^\s{4}|\n\s*\n/m;

/** Whether Markdown would leave a text as it is. Most statements are such, and reading them as Markdown takes long. */
export const isPlainText = (text: string): boolean =>
  !markdownCharacters.test(text) && !markdownLines.test(text);
