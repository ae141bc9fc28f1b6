/** Readers of Markdown take an address as it is: with other signs in it, nobody could follow it. */
const addressOrSign = /((?<![a-z])(?:https?:\/\/|www\.)[^\s<]+)|[\\`*_[\]<>~|]/gi;

/** Markdown that says a text as it is, whatever signs are in it. */
export const escapeMarkdown = (text: string): string =>
  text
    .replace(addressOrSign, (found, address?: string) => address ?? `\\${found}`)
    .replace(/^(\s*)([#+-]|=+$)/gm, '$1\\$2')
    .replace(/^(\s*\d+)([.)])/gm, '$1\\$2');
