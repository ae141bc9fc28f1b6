import { useEffect, useEffectEvent, useRef } from 'react';
import {
  type ArtifactPanelLayout,
  ArtifactSidePanel,
} from '#features/assistant/artifacts/ArtifactSidePanel.tsx';
import { useArtifactPanel } from '#features/assistant/artifacts/useArtifactPanel.ts';
import { useReviewPane } from '#features/assistant/reviewPane.ts';
import { registerReviewCloseGuard } from '../layout/closeGuards.ts';
import type { ReviewItemOf } from '../layout/reviewItems.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';

const layout: ArtifactPanelLayout = {
  split: false,
  compact: true,
  embedded: true,
  width: 0,
  max: 0,
  resize: () => undefined,
  resetWidth: () => undefined,
};

/**
 * Shows a file that the assistant has written. The file can't be closed while it has changes that the user wants to
 * keep.
 */
export function ArtifactReview({ item }: { item: ReviewItemOf<'artifact'> }) {
  const { id, artifact } = item;
  const askAssistant = useReviewPane((review) => review.askAssistant);
  const { closeReview, uncoverPage } = useShellLayoutStore.getState();
  const panel = useArtifactPanel({
    onAskAssistant:
      askAssistant &&
      ((...question) => {
        askAssistant(...question);
        // Wait until the panel has discarded its changes. Otherwise, closing the pane would ask the user about them
        // again.
        requestAnimationFrame(uncoverPage);
      }),
  });

  // Don't open a new revision while there are unsaved changes. A confirmation would interrupt the user's typing.
  const open = useEffectEvent(() => panel.dirty || panel.open(artifact));
  useEffect(() => void open(), [artifact.artifact_id, artifact.revision, panel.dirty]);

  const mayClose = useEffectEvent(() => panel.confirmDiscard());
  useEffect(() => registerReviewCloseGuard(id, () => mayClose()), [id]);

  const wasShown = useRef(false);
  useEffect(() => {
    if (panel.artifact) wasShown.current = true;
    else if (wasShown.current) closeReview(id);
  }, [panel.artifact, closeReview, id]);

  return <ArtifactSidePanel panel={panel} layout={layout} />;
}
