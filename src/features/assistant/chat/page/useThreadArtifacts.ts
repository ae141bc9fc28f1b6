import { useEffect, useMemo } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useAssistantCapabilities } from '#features/account/capabilities/assistantCapabilities.ts';
import { useOnChange } from '#ui/environment/useOnChange.ts';
import { useArtifactAutoOpen } from '../../artifacts/useArtifactAutoOpen.ts';
import { useArtifactPanel } from '../../artifacts/useArtifactPanel.ts';
import { type AskAssistant, openBesidePage, useReviewPane } from '../../reviewPane.ts';
import { useChatStore } from '../chatStore.ts';
import { prefillDraft } from '../composer/prefillDraft.ts';
import type { ProfileChatArtifact } from '../records.ts';
import { activeThread } from '../threads/threadLists.ts';
import { useActiveThread } from '../threads/useActiveThread.ts';
import type { ChatWorkspace } from '../workspace.ts';

/** Opens artifacts in the review pane, which itself knows what is open there and unsaved. */
const inPane = {
  artifact: undefined,
  dirty: false,
  open: (artifact: ProfileChatArtifact) => void openBesidePage({ kind: 'artifact', artifact }),
};

/** Opens artifacts in a background tab of the review pane. If the pane is closed, it stays closed. */
const inBackground = {
  ...inPane,
  open(artifact: ProfileChatArtifact) {
    if (useReviewPane.getState().pane?.isOpen)
      openBesidePage({ kind: 'artifact', artifact }, { background: true });
  },
};

/**
 * Opens the artifacts of a thread as soon as the assistant has written them. The workspace shows them in its review
 * pane, and other pages in a panel.
 */
export function useThreadArtifacts(workspace: ChatWorkspace) {
  const { kind } = workspace.place;
  const { agent } = useAssistantCapabilities();
  const { key, answering } = useActiveThread();
  const pane = useReviewPane((review) => (kind === 'thread' ? review.pane : undefined));
  const hasPane = pane !== undefined;
  const artifacts = useChatStore(
    useShallow((state) =>
      activeThread(state).messages.flatMap((message) => message.artifacts ?? []),
    ),
  );

  const askAssistant = useMemo<AskAssistant | undefined>(
    () => (agent ? (text, file) => prefillDraft(workspace, text, file) : undefined),
    [agent, workspace],
  );
  useEffect(() => {
    if (!hasPane) return undefined;
    useReviewPane.setState({ askAssistant });
    return () => useReviewPane.setState({ askAssistant: undefined });
  }, [hasPane, askAssistant]);
  useEffect(() => pane?.refresh(artifacts), [pane, artifacts]);

  const panel = useArtifactPanel({ onAskAssistant: askAssistant });
  // When the user opens another thread, close the file of the last one.
  useOnChange(key, panel.close);
  const opensNew = answering && kind !== 'panel';
  useArtifactAutoOpen(hasPane ? inBackground : panel, artifacts, key, opensNew);
  return hasPane ? { opener: inPane } : { panel, opener: panel };
}
