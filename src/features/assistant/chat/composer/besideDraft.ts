/** Joins a suggested text and the user's draft, so that neither replaces the other. */
export function besideDraft(text: string, written: string, isAboutFile: boolean): string {
  if (!written.trim() || written.startsWith(text)) return written || text;
  return isAboutFile ? `${text.trimEnd()} ${written}` : `${written.trimEnd()}\n\n${text}`;
}
