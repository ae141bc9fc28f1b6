const unprintable = /[^\t\n\r\u0020-\ud7ff\ue000-\ufffd\u{10000}-\u{10ffff}]/gu;

/** A text without the characters that break a drawing or a Word file, where nobody would see them. */
export const printable = (text: string): string => text.replaceAll(unprintable, '');
