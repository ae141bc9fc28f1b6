export const longestIdentifier = 320;
export const phoneDigits = 11;
export const codeDigits = 6;

/** Visitors name themselves by an e-mail address or a phone number, in one field. */
export const isEmailAddress = (identifier: string): boolean => identifier.includes('@');

/**
 * What a field for a phone number or a code keeps of what was typed or pasted, also in the wide digits of a Japanese
 * keyboard. Numbers are meant without their country: with it, one that is cut would be somebody else's.
 */
export const onlyDigits = (text: string, longest: number): string =>
  text
    .normalize('NFKC')
    .replace(/^\s*\+86/, '')
    .replaceAll(/\D/g, '')
    .slice(0, longest);
