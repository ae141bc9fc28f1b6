import { hideEscaped, showEscaped } from './escapedSigns.ts';
import { withoutCounts } from './withoutCounts.ts';

/** A text as it reads without its Markdown. */
export const markdownPlainText = (text: string): string =>
  showEscaped(
    withoutCounts(hideEscaped(text))
      .replace(/!\[[^\]]*\]\([^)]*\)/g, '')
      .replace(/\[([^\]]*)\]\([^)]*\)/g, '$1')
      .replace(/^\s*[-+*]\s+(?:\[[ x]\]\s+)?/gim, '')
      .replace(/[*_~`>#|]/g, '')
      .replace(/\s+/g, ' ')
      .trim(),
  );
