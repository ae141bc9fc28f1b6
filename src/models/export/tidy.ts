/** Removes repeated blank lines, and ends the text with one line break. */
export const tidy = (text: string): string => `${text.replace(/\n{3,}/g, '\n\n').trimEnd()}\n`;
