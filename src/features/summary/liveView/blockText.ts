import type { LiveSummaryBlock } from '#models/liveSummary/model.ts';

const plainTypes: LiveSummaryBlock['block_type'][] = ['title', 'section_heading', 'point'];

/** Returns the text of a block, or undefined if the block has to be shown as Markdown. */
export function plainContentOf(block: LiveSummaryBlock): string | undefined {
  const { block_type, translated, content_translated, content_format = 'unspecified' } = block;
  const isPlain =
    content_format === 'text' ||
    (content_format === 'unspecified' && plainTypes.includes(block_type));
  const isShown = block_type !== 'causal_analysis' && (!translated || content_translated);
  return (isPlain && isShown && block.content?.trim()) || undefined;
}

const labelled = /^\*\*(?:[^*]+[:：]\s*\*\*|[^*]+\*\*\s*[:：])/;

/** Splits a text into list items if each of its parts begins with a bold label. Otherwise returns undefined. */
export function splitLabelledList(text: string): string[] | undefined {
  const parts = text
    .split(/\n\s*\n|\n(?=\s*\*\*)/)
    .map((part) => part.trim())
    .filter(Boolean);
  return parts.length >= 2 && parts.every((part) => labelled.test(part)) ? parts : undefined;
}

/** Moves a space from the end of a bold text behind its asterisks. Otherwise Markdown would show the asterisks. */
export const repairBoldSpacing = (text: string): string =>
  text.replaceAll(
    /\*\*([^*]+?)(\s*)\*\*(?=(\S?))/g,
    (bold, words: string, space: string, next: string) =>
      space && next && !/^\s/.test(words) ? `**${words}**${space}` : bold,
  );

const specialLabel = /^\s*-?\s*\*\*\s*(?:待办|决策|风险|分歧|问题|观点|行动|决定)/;

/**
 * Whether a point can be shown in a list with its neighbours. Decisions, tasks and other special points are shown
 * separately.
 */
export const isCompactPoint = ({ block_type, kind = 'info', markdown }: LiveSummaryBlock) =>
  block_type === 'point' &&
  (kind === 'info' || kind === 'unspecified') &&
  !specialLabel.test(markdown);
