import { useEffect, useEffectEvent, useRef } from 'react';
import type { ProfileChatArtifact } from '../chat/records.ts';
import type { ArtifactPanelController } from './useArtifactPanel.ts';

/** The newest known revision of each artifact in a thread. */
interface Seen {
  threadKey: string;
  revisions: Map<string, number>;
}

const revisionsOf = (artifacts: ProfileChatArtifact[]) =>
  new Map(artifacts.map(({ artifact_id, revision }) => [artifact_id, revision]));

/**
 * Opens a file as soon as the assistant has written it, and shows new revisions of the open file. Does nothing while
 * there are unsaved changes.
 */
export function useArtifactAutoOpen(
  panel: Pick<ArtifactPanelController, 'artifact' | 'dirty' | 'open'>,
  artifacts: ProfileChatArtifact[],
  threadKey: string,
  opensNew: boolean,
): void {
  const seen = useRef<Seen>(undefined);
  const openChanged = useEffectEvent(() => {
    if (seen.current?.threadKey !== threadKey) {
      seen.current = { threadKey, revisions: revisionsOf(artifacts) };
      return;
    }
    const { revisions } = seen.current;
    const changed = artifacts.filter(
      ({ artifact_id, revision }) => !(revisions.get(artifact_id)! >= revision),
    );
    const created = changed.findLast(({ artifact_id }) => !revisions.has(artifact_id));
    const renewed = changed.findLast(
      ({ artifact_id }) =>
        revisions.has(artifact_id) && artifact_id === panel.artifact?.artifact_id,
    );
    for (const [id, revision] of revisionsOf(changed)) revisions.set(id, revision);
    const artifactToOpen = (opensNew && created) || renewed;
    if (artifactToOpen && !panel.dirty) panel.open(artifactToOpen);
  });
  useEffect(() => openChanged(), [artifacts, threadKey]);
}
