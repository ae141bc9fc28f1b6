import type { SpeakerMentionIdentity } from '#models/speakers/speakerMentions.ts';
import { changeBlocks, mergeBlock } from './mergeBlocks.ts';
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

  // The other updates only change the summary, so they need the revision before them.
  if (state.desynced) return state;
  const isNext = state.revision > 0 && revision === state.revision + 1;
  if (!isNext) return { ...state, desynced: true };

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
