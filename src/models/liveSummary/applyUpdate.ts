import type { SpeakerMentionIdentity } from '#models/speakers/speakerMentions.ts';
import { mergeTranslations } from './translations.ts';
import {
  emptyTransport,
  joinBlockMarkdown,
  type LiveSummaryBlock,
  type LiveSummaryModel,
  type LiveSummaryTransportState,
} from './model.ts';
import { joinTransports } from './transports.ts';

/**
 * An update of a live summary. `markdown` and `text` are set only if the service has sent a translation in the user's
 * language.
 */
export type LiveSummaryUpdate = { revision: number; final: boolean } & (
  | {
      kind: 'full_markdown';
      markdown?: string;
      fallback_markdown: string;
      markdown_identity?: SpeakerMentionIdentity;
    }
  | { kind: 'append_text'; text?: string; fallback_text: string }
  /** If `full` is set, the blocks replace the whole summary. */
  | { kind: 'blocks'; full: boolean; deletes: string[]; upserts: LiveSummaryBlock[] }
);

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
function mergeBlock(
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

function changeBlocks(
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

function applyToTransport<State extends LiveSummaryTransportState>(
  state: State,
  update: LiveSummaryUpdate,
): State {
  const { revision, final } = update;
  if (revision <= state.revision) return state;
  const applied = { ...state, revision, final, desynced: false, markdown_identity: undefined };

  if (update.kind === 'full_markdown') {
    const translated = state.translated || update.markdown !== undefined;
    const earlierTranslation = state.translated ? state.markdown : undefined;
    return {
      ...applied,
      interrupted: false,
      blocks: [],
      markdown: update.markdown ?? earlierTranslation ?? update.fallback_markdown,
      translated,
      markdown_identity: translated ? undefined : update.markdown_identity,
    };
  }
  if (update.kind === 'blocks' && update.full) {
    const blocks = update.upserts.map((block) => mergeBlock(state.blocks, block));
    const markdown = joinBlockMarkdown(blocks);
    return { ...applied, interrupted: false, blocks, markdown, translated: false };
  }

  const follows = state.revision > 0 && revision === state.revision + 1;
  if (state.desynced) return state;
  if (!follows) return { ...state, desynced: true };

  if (update.kind === 'blocks') {
    const blocks = changeBlocks(state.blocks, update.deletes, update.upserts);
    return { ...applied, blocks, markdown: joinBlockMarkdown(blocks), translated: false };
  }
  const added = update.text ?? (state.translated ? '' : update.fallback_text);
  return { ...applied, markdown: state.markdown + added };
}

/** Applies an update. If an earlier update is missing, marks the summary as `desynced` instead. */
export function applyLiveSummaryUpdate(
  model: LiveSummaryModel,
  update: LiveSummaryUpdate,
): LiveSummaryModel {
  const { previousTransports: previous, currentTransport: current = emptyTransport } = model;
  if (!previous) return applyToTransport(model, update);
  const next = applyToTransport(current, update);
  if (next === current) return model;
  return { ...model, ...next, ...joinTransports(previous, next), currentTransport: next };
}
