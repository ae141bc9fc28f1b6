import { parseQuoteHeader } from './quoteHeader.ts';

/** A stored quote without its metadata and Markdown. */
export interface CleanQuote {
  title: string;
  text: string;
}

const isListMarker = (word = '') => /^[-*+]$/.test(word);

/** Restores the line breaks before headings and list items, in a text that was stored as a single line. */
function unflatten(body: string): string {
  if (body.includes('\n') || !/(?:^|\s)#{1,6}\s/.test(body)) return body;
  // Words have even indexes, and the spaces between them odd ones.
  const parts = body.split(/([ \t]+)/);
  return parts
    .map((part, index) => {
      if (index % 2 === 0) return part;
      const [before, next] = [parts[index - 1]!, parts[index + 1]];
      const opensItem = isListMarker(next) && parts[index + 3] && !/[-*+]$/.test(before);
      const opensHeading = /^#{1,6}$/.test(next ?? '') && parts[index + 2];
      return opensItem || opensHeading ? '\n' : part;
    })
    .join('');
}

/** Removes the Markdown from a line. */
const plainLine = (line: string) =>
  line
    .replace(/^(?:>\s*)+/, '')
    .replace(/^(?:[-*+]\s+)+/, '')
    .replaceAll(/!?\[([^[\]]*)\]\([^()]*\)/g, '$1')
    .replaceAll(/\*\*([^*]+)\*\*|__([^_]+)__|`([^`]+)`/g, '$1$2$3')
    .trim();

/** Returns the title and the text of a stored quote, without metadata and Markdown. */
export function cleanEvidenceQuote(quote: string): CleanQuote {
  const { title, body } = parseQuoteHeader(quote);
  const lines = unflatten(body)
    .split(/\r?\n/)
    .map((line) => line.trim())
    .filter((line) => !/^#{1,6}\s/.test(line))
    .map(plainLine);
  return { title, text: lines.filter(Boolean).join('\n') };
}
