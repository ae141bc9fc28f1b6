const longestName = 60;

/** Turns a title into a file name without an extension that every operating system accepts. */
export function sanitizeFileName(title: string): string {
  const name = title
    .normalize('NFC')
    // oxlint-disable-next-line no-control-regex -- these are the ones to replace
    .replace(/[\u0000-\u001f\u007f/\\?%*:|"<>]/g, ' ')
    .replace(/\s+/g, ' ')
    .trim()
    .replace(/[. ]+$/, '');
  return [...name].slice(0, longestName).join('') || 'text-record';
}

export function markdownTextFile(title: string, content: string): File {
  const text = content.trim();
  if (!text) throw new Error('Text document content cannot be empty');
  return new File([`${text}\n`], `${sanitizeFileName(title)}.md`, { type: 'text/markdown' });
}
