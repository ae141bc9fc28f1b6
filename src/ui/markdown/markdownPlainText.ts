import { hideEscaped, showEscaped } from './escapedSigns.ts';
import { withoutCounts } from './withoutCounts.ts';

/** Matches the Markdown at the beginning of a line in a quote, heading or list. */
const lineStarts = /^[^\S\n]*(?:(?:>|#{1,6}[^\S\n]|[-+*][^\S\n]+(?:\[[ x]\][^\S\n])?)[^\S\n]*)+/gim;
const tableRows = /^[^\S\n]*\|.*$/gm;

/**
 * Matches text between two formatting marks. The same characters in "2 * 3" and "last_seen" are text and don't match.
 */
const marked =
  /(\*{1,3}|~~|`+|(?<![\p{L}\p{N}_])_{1,3})(?!\1)(?=\S)(.*?(?!\1)\S)\1(?!\1)(?<!_(?=[\p{L}\p{N}]))/gsu;

export const withoutMarks = (text: string): string =>
  text.replace(marked, (_found, _sign, inner: string) => withoutMarks(inner));

/** Returns a text in one line and without its Markdown. */
export const markdownPlainText = (text: string): string =>
  showEscaped(
    withoutMarks(
      withoutCounts(hideEscaped(text))
        .replace(/!\[[^\]]*\]\([^)]*\)/g, '')
        .replace(/\[([^\]]*)\]\([^)]*\)/g, '$1')
        .replace(lineStarts, '')
        .replace(tableRows, (row) => row.replaceAll('|', ' ')),
    )
      .replace(/\s+/g, ' ')
      .trim(),
  );
