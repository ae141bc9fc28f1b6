/** The words to begin with, and what the user has already written: neither takes the other's place. */
export function besideDraft(text: string, written: string, isAboutFile: boolean): string {
  if (!written.trim() || written.startsWith(text)) return written || text;
  return isAboutFile ? `${text.trimEnd()} ${written}` : `${written.trimEnd()}\n\n${text}`;
}
