/**
 * An e-mail address or phone number in the one form in which accounts are known: people write numbers with blanks, hyphens
 * and their country, and Japanese keyboards wide signs.
 */
export function plainIdentifier(typed: string): string {
  const text = typed.normalize('NFKC').trim();
  return text.includes('@') ? text : text.replace(/^\+86/, '').replaceAll(/[\s().-]/g, '');
}
