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

/** A file that the assistant made. It cannot go away while it holds changes that the user wants to keep. */
export function ArtifactReview({ item }: { item: ReviewItemOf<'artifact'> }) {
  const { id, artifact } = item;
  const askAssistant = useReviewPane((review) => review.askAssistant);
  const { closeReview, uncoverPage } = useShellLayoutStore.getState();
  const panel = useArtifactPanel({
    onAskAssistant:
      askAssistant &&
      ((...question) => {
        askAssistant(...question);
        // By then the panel holds nothing unsaved, of which the pane would ask again.
        requestAnimationFrame(uncoverPage);
      }),
  });

  // A question in the middle of typing would be answered by the next key.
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
