/**
 * Returns an e-mail address or phone number in the form that identifies an account. Users type numbers with spaces,
 * hyphens and the country code, and Japanese keyboards produce full-width characters.
 */
export function plainIdentifier(typed: string): string {
  const text = typed.normalize('NFKC').trim();
  return text.includes('@') ? text : text.replace(/^\+86/, '').replaceAll(/[\s().-]/g, '');
}
