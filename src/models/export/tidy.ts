/** Leaves at most one blank line in a row, and one line end at the end. */
export const tidy = (text: string): string => `${text.replace(/\n{3,}/g, '\n\n').trimEnd()}\n`;
