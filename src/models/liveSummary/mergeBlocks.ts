import type { LiveSummaryBlock } from './model.ts';
import { mergeTranslations } from './translations.ts';

/**
 * Whether the translation of `previous` can still be shown for `next`. For a causal analysis, the content must be the
 * same.
 */
function isSameBlock(previous: LiveSummaryBlock, next: LiveSummaryBlock): boolean {
  if (previous.block_id !== next.block_id) return false;
  if (![previous.block_type, next.block_type].includes('causal_analysis')) return true;
  const contentOf = (block: LiveSummaryBlock) => block.fallback_content ?? block.content;
  return previous.block_type === next.block_type && contentOf(previous) === contentOf(next);
}

/** Keeps the translation of the previous version until the new version of the block has a translation, too. */
export function mergeBlock(
  blocks: readonly LiveSummaryBlock[],
  block: LiveSummaryBlock,
): LiveSummaryBlock {
  const previous = blocks.find((each) => isSameBlock(each, block));
  const translatedMarkdown = [block, previous].find((each) => each?.translated)?.markdown;
  const hasSameForm =
    previous?.block_type === block.block_type && previous.content_format === block.content_format;
  const translatedContent = [block, hasSameForm ? previous : undefined].find(
    (each) => each?.content_translated,
  )?.content;
  return {
    ...block,
    markdown: translatedMarkdown ?? block.fallback_markdown ?? block.markdown,
    translated: translatedMarkdown !== undefined,
    translations: mergeTranslations(previous?.translations, block.translations),
    content: translatedContent ?? block.fallback_content ?? block.content,
    content_translated: translatedContent !== undefined,
    content_translations: mergeTranslations(
      previous?.content_translations,
      block.content_translations,
    ),
  };
}

/** Returns the blocks after an update that deletes some, and adds or replaces others. */
export function changeBlocks(
  blocks: readonly LiveSummaryBlock[],
  deletes: readonly string[],
  upserts: readonly LiveSummaryBlock[],
): LiveSummaryBlock[] {
  const changed = blocks.filter(({ block_id }) => !deletes.includes(block_id));
  for (const block of upserts) {
    const index = changed.findIndex(({ block_id }) => block_id === block.block_id);
    changed[index < 0 ? changed.length : index] = mergeBlock(changed, block);
  }
  return changed;
}
