const unprintable = /[^\t\n\r\u0020-\ud7ff\ue000-\ufffd\u{10000}-\u{10ffff}]/gu;

/** Removes characters that XML forbids. They are invisible, but would damage a Word file or a drawing. */
export const printable = (text: string): string => text.replaceAll(unprintable, '');
