/*
 * Filters the transcript references of the blocks in each part of the summary. The texts stay as
 * they are, and blocks or parts without a removed line are returned as the same objects.
 */
import type { LiveSummaryModel } from './model.ts';
import { changeEachBlock, changeEachPart } from './transports.ts';

/** Removes references to transcript lines that were replaced, except for the lines in `keptSegments`. */
export function dropLiveSummarySegments(
  model: LiveSummaryModel,
  removedIds: readonly string[],
  keptSegments: readonly { segment_id?: string }[] = [],
): LiveSummaryModel {
  const removed = new Set(removedIds);
  for (const { segment_id } of keptSegments) removed.delete(segment_id ?? '');
  return changeEachPart(model, (state) => {
    const blocks = changeEachBlock(state.blocks, (block) => {
      const segment_ids = block.segment_ids.filter((id) => !removed.has(id));
      // Comparing lengths is enough, since the filter can only remove ids.
      if (segment_ids.length === block.segment_ids.length) return block;
      // Removed sources become undefined instead of being filtered out, so that the indexes in the
      // content still fit.
      const causal_sources = block.causal_sources?.map((source) =>
        source && removed.has(source.locator.segment_id) ? undefined : source,
      );
      return { ...block, segment_ids, causal_sources };
    });
    return blocks === state.blocks ? state : { ...state, blocks };
  });
}
