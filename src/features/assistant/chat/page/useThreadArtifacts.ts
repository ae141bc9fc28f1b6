import { useEffect, useMemo } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useAssistantCapabilities } from '#features/account/assistant/assistantCapabilities.ts';
import { useArtifactAutoOpen } from '../../artifacts/useArtifactAutoOpen.ts';
import { useArtifactPanel } from '../../artifacts/useArtifactPanel.ts';
import { type AskAssistant, openBesidePage, useReviewPane } from '../../reviewPane.ts';
import { prefillDraft } from '../composer/prefillDraft.ts';
import { useProfileStore } from '../profileStore.ts';
import { activeSession } from '../sessionLists.ts';
import { useActiveThread } from '../useActiveThread.ts';
import type { ChatWorkspace } from '../workspace.ts';

/**
 * The files that the assistant makes in a thread: they open beside it as they come, in the pane of the workspace where
 * there is one, else in a panel of the page.
 */
export function useThreadArtifacts(workspace: ChatWorkspace) {
  const { shell, compact } = workspace.place;
  const { agent } = useAssistantCapabilities();
  const { key, chatting } = useActiveThread();
  const pane = useReviewPane((review) => (shell && !compact ? review.pane : undefined));
  const artifacts = useProfileStore(
    useShallow((state) =>
      activeSession(state).messages.flatMap((message) => message.artifacts ?? []),
    ),
  );

  const askAssistant = useMemo<AskAssistant | undefined>(
    () => (agent ? (text, file) => prefillDraft(workspace, text, file) : undefined),
    [agent, workspace],
  );
  const panel = useArtifactPanel({ onAskAssistant: askAssistant });

  const hasPane = pane !== undefined;
  useEffect(() => {
    if (!hasPane) return undefined;
    useReviewPane.setState({ askAssistant });
    return () => useReviewPane.setState({ askAssistant: undefined });
  }, [hasPane, askAssistant]);
  useEffect(() => pane?.refresh(artifacts), [pane, artifacts]);

  useArtifactAutoOpen(
    pane
      ? {
          artifact: undefined,
          dirty: false,
          open: (artifact) =>
            pane.isOpen && openBesidePage({ kind: 'artifact', artifact }, { background: true }),
        }
      : panel,
    artifacts,
    key,
    chatting && !compact,
  );

  const opener = useMemo(
    () =>
      hasPane
        ? {
            artifact: undefined,
            open: (artifact: (typeof artifacts)[number]) =>
              void openBesidePage({ kind: 'artifact', artifact }),
          }
        : undefined,
    [hasPane],
  );
  return { panel: hasPane ? undefined : panel, opener: opener ?? panel };
}
