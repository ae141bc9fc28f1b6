/*
 * Compares an earlier version of the open file with its newest content. Both texts are fetched
 * first, and the review pane opens only when both are there, so a failed load leaves the pane as
 * it was.
 */
import { useTranslation } from '#i18n/texts.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useReviewPane } from '../reviewPane.ts';
import { type ArtifactContent, loadArtifactContent } from './artifactContent.ts';
import { artifactTitle } from './artifactKind.ts';
import type { ArtifactPanelController } from './useArtifactPanel.ts';

/**
 * An empty source is kept as the text. Only null or undefined falls back to the blob, and without
 * a blob the text is empty.
 */
const textOf = async ({ source, blob }: ArtifactContent): Promise<string> =>
  source ?? (await blob?.text()) ?? '';

/**
 * Returns a function that shows the changes since an earlier version in the review pane. Returns undefined if the page
 * has no review pane.
 */
export function useArtifactCompare({ artifact, newest }: ArtifactPanelController) {
  const { t } = useTranslation();
  const pane = useReviewPane((shown) => shown.pane);
  const { saving: comparing, save: run } = useSaving();
  // Comes after the hooks, because React needs them to run in the same order at each render.
  if (!pane || !artifact) return undefined;
  const { artifact_id: id, revision: to, name: path } = artifact;

  const compare = (from: number) =>
    run(async () => {
      // The panel's loaded content is reused if its source is known, which saves a request.
      // Otherwise the newest revision is loaded alongside the older one.
      const [older, current] = await Promise.all([
        loadArtifactContent(id, from),
        newest.value?.source === undefined ? loadArtifactContent(id) : newest.value,
      ]);
      const title = artifactTitle(artifact);
      pane.open({
        kind: 'diff',
        key: `artifact:${id}:${from}:${to}`,
        title: t('ui2.threadView.versions.diffTitle', { title, from, to }),
        before: await textOf(older),
        after: await textOf(current),
        path,
      });
    }, t('assistant.artifacts.previewFailed'));
  return { comparing, compare };
}

export type ArtifactCompare = ReturnType<typeof useArtifactCompare>;
