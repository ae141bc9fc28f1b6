/** Matches invisible characters, except for the joiners inside Persian and Indian words. */
const invisible = /\p{Cf}(?<![^\p{ASCII}\p{Cf}][\u200c\u200d])/gu;

/**
 * Returns a typed or pasted text as the user sees it: without invisible characters and outer spaces, and with ordinary
 * letters and digits instead of the wide ones of East Asian keyboards.
 */
export const visibleText = (typed: string): string =>
  typed.normalize('NFKC').replaceAll(invisible, '').trim();
