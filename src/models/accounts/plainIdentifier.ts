import { visibleText } from '#base/visibleText.ts';

/**
 * Returns an e-mail address or phone number in the form that identifies an account: as the user sees it, and without
 * the spaces, brackets, hyphens and country code +86 of a phone number.
 */
export function plainIdentifier(typed: string): string {
  const text = visibleText(typed);
  // Chinese keyboards type "。" in place of a full stop.
  if (text.includes('@')) return text.replaceAll('。', '.');
  return text.replaceAll(/[\s().\p{Pd}]/gu, '').replace(/^\+86/, '');
}
