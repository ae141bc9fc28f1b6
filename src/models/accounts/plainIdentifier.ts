/**
 * Returns an e-mail address or phone number in the form that identifies an account: without spaces, hyphens and the
 * country code +86.
 */
export function plainIdentifier(typed: string): string {
  const text = typed.normalize('NFKC').trim();
  return text.includes('@') ? text : text.replace(/^\+86/, '').replaceAll(/[\s().-]/g, '');
}
