/**
 * Matches the characters to escape, and whole web addresses. Addresses stay unescaped, because backslashes would break
 * the links.
 */
const addressOrSign = /((?<![a-z])(?:https?:\/\/|www\.)[^\s<]+)|[\\`*_[\]<>~|]/gi;

/** Escapes a text, so that Markdown shows each character as it is. */
export const escapeMarkdown = (text: string): string =>
  text
    .replace(addressOrSign, (found, address?: string) => address ?? `\\${found}`)
    .replace(/^(\s*)([#+-]|=+$)/gm, '$1\\$2')
    .replace(/^(\s*\d+)([.)])/gm, '$1\\$2');
