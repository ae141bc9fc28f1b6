import type { InlineMode } from './editorExtensions.ts';
import { withPlainCells } from './plainCells.ts';
import { withWordLists } from './wordLists.ts';

/** What the editor has copied itself. */
const isOwn = (html: string): boolean => html.includes('data-pm-slice');

/** Pictures that stand in the copy itself are longer than a text may be, and those of a disk are seen by nobody else. */
const withoutLocalPictures = (html: string): string =>
  html.replaceAll(/<img\b[^>]*\ssrc=["']?(?:data|file):[^>]*>/gi, '');

/** Makes of copied HTML what the editor understands. */
export function pastedHtml(html: string, inline?: InlineMode): string {
  const text = isOwn(html) ? html : withoutLocalPictures(html);
  // The cells of a table would run together.
  return inline ? text.replaceAll(/<\/t[dh]>/gi, ' $&') : withPlainCells(withWordLists(text));
}
