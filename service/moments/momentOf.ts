import type { Store } from '../store.ts';

/** Returns the moment to which a stored file belongs. */
export function momentOfAsset({ collections }: Store, assetId: string) {
  const owner = collections.assets.ownerOf(assetId);
  const details = owner === undefined ? [] : collections.moments.of(owner);
  return details.find(({ sources }) => sources.some((source) => String(source.assetId) === assetId))
    ?.moment;
}

/** Returns the moment whose summary comes from this run. */
export function momentOfRun({ collections }: Store, runId: string) {
  const owner = collections.runs.ownerOf(runId);
  const details = runId ? collections.moments.with({ moment: { summaryRunId: runId } }) : [];
  return details.find(({ uid }) => uid === owner)?.item.moment;
}

/** Returns the moment that the document summarises. */
export function momentOfDocument(store: Store, documentId: string) {
  const [run] = documentId ? store.collections.runs.with({ documentId }) : [];
  return run && momentOfRun(store, run.item.runId);
}
