import { joinBlockMarkdown, type LiveSummaryBlock, type LiveSummaryModel } from './model.ts';
import { pickMarkdownTranslation, pickTextTranslation } from './translations.ts';
import { changeEachBlock, changeEachPart } from './transports.ts';

/**
 * Returns the block with its texts in this language. The `fallback_` fields keep the original texts, so that the
 * language can be changed again.
 */
function inLanguage(block: LiveSummaryBlock, language: string): LiveSummaryBlock {
  const fallback_markdown = block.fallback_markdown ?? block.markdown;
  const fallback_content = block.fallback_content ?? block.content;
  const markdown =
    (language && pickMarkdownTranslation(block.translations ?? [], language)) || fallback_markdown;
  const content =
    (language && pickTextTranslation(block.content_translations ?? [], language)) ||
    fallback_content;
  const translated = markdown !== fallback_markdown;
  const content_translated = content !== fallback_content;
  const isShown =
    markdown === block.markdown &&
    content === block.content &&
    translated === Boolean(block.translated) &&
    content_translated === Boolean(block.content_translated);
  if (isShown) return block;
  return {
    ...block,
    markdown,
    translated,
    fallback_markdown,
    content,
    content_translated,
    fallback_content,
  };
}

/** Shows each block in the given language if a translation exists. If `language` is empty, shows the original texts. */
export const applyLiveSummaryLanguage = (
  model: LiveSummaryModel,
  language: string,
): LiveSummaryModel =>
  changeEachPart(model, (state) => {
    const blocks = changeEachBlock(state.blocks, (block) => inLanguage(block, language));
    return blocks === state.blocks
      ? state
      : { ...state, blocks, markdown: joinBlockMarkdown(blocks) };
  });
