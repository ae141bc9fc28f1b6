/*
 * Stands between incoming updates and `applyLiveSummaryUpdate`, and holds back a full update
 * without any text while there is text to lose. The kept summary gets its `desynced` flag both at
 * the top level and in `currentTransport`, if there is one.
 */
import { applyLiveSummaryUpdate, type LiveSummaryUpdate } from './applyUpdate.ts';
import { emptyTransport, type LiveSummaryModel } from './model.ts';

const isEmptyFull = (update: LiveSummaryUpdate): boolean =>
  update.kind === 'full_markdown'
    ? !(update.markdown ?? update.fallback_markdown).trim()
    : update.kind === 'blocks' &&
      update.full &&
      update.upserts.length === 0 &&
      update.deletes.length === 0;

/**
 * Applies an update, unless the update would empty a summary that is still growing. The summary is then marked as
 * `desynced`.
 */
export function applyLiveSummaryFrame(
  summary: LiveSummaryModel,
  update: LiveSummaryUpdate,
): LiveSummaryModel {
  // With earlier connections present, only the current one counts. Before its first update, that
  // is `emptyTransport` with revision 0 and no text to lose.
  const current = summary.previousTransports
    ? (summary.currentTransport ?? emptyTransport)
    : summary;
  const hasContent = current.blocks.length > 0 || current.markdown.trim() !== '';
  // With text at revision 4, an empty full update of revision 5 is held back, but applied if it is
  // final.
  const wouldWipe =
    hasContent && !update.final && update.revision > current.revision && isEmptyFull(update);
  if (!wouldWipe) return applyLiveSummaryUpdate(summary, update);
  if (summary.desynced) return summary;
  const { currentTransport } = summary;
  return {
    ...summary,
    desynced: true,
    currentTransport: currentTransport && { ...currentTransport, desynced: true },
  };
}
