import { isCapturing } from '#features/recorderState/phase.ts';
import type { RecorderState } from '#features/recorderState/state.ts';
import { liveSummaryBlocksFromMarkdown } from '#models/liveSummary/markdownBlocks.ts';
import { emptyLiveSummary, type LiveSummaryModel } from '#models/liveSummary/model.ts';

/** Returns the recorder's live summary if it belongs to this moment. */
export function recordedSummaryForMoment(
  recorder: RecorderState,
  momentId: number,
): LiveSummaryModel | undefined {
  const { activeMomentId, lastSavedMomentId, liveSummary } = recorder;
  const recorded = activeMomentId ?? (isCapturing(recorder) ? undefined : lastSavedMomentId);
  return recorded === momentId ? liveSummary : undefined;
}

/** Whether the live summary has any content. A title is enough. */
export const hasLiveSummaryBegun = ({ markdown, blocks }: LiveSummaryModel): boolean =>
  markdown.trim() !== '' || blocks.length > 0;

function hasContent({ blocks, markdown }: LiveSummaryModel): boolean {
  const shown = blocks.length > 0 ? blocks : liveSummaryBlocksFromMarkdown(markdown);
  return shown.some(
    ({ block_type, content, markdown: text }) =>
      block_type !== 'title' &&
      block_type !== 'section_heading' &&
      Boolean(content?.trim() || text.trim()),
  );
}

/** Returns the first live summary with content, without its links to the live transcript, which no longer exists. */
export function momentLiveSummaryPreview(
  recorded?: LiveSummaryModel | null,
  markdown?: string | null,
  stored?: LiveSummaryModel | null,
): LiveSummaryModel | undefined {
  const candidates = [recorded, stored, markdown && { ...emptyLiveSummary, markdown }];
  const preview = candidates.find((model) => model && hasContent(model));
  if (!preview) return undefined;
  return { ...preview, blocks: preview.blocks.map((block) => ({ ...block, segment_ids: [] })) };
}
