import { useEffect, useEffectEvent, useMemo, useRef } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useAssistantCapabilities } from '#features/account/capabilities/assistantCapabilities.ts';
import { useArtifactAutoOpen } from '../../artifacts/useArtifactAutoOpen.ts';
import { useArtifactPanel } from '../../artifacts/useArtifactPanel.ts';
import { type AskAssistant, openBesidePage, useReviewPane } from '../../reviewPane.ts';
import { prefillDraft } from '../composer/prefillDraft.ts';
import { useChatStore } from '../chatStore.ts';
import type { ProfileChatArtifact } from '../records.ts';
import { activeThread } from '../threads/threadLists.ts';
import { useActiveThread } from '../threads/useActiveThread.ts';
import type { ChatWorkspace } from '../workspace.ts';

/**
 * Opens artifacts in the review pane of the workspace. Has the same members as `useArtifactPanel`, which other pages
 * use.
 */
const inPane = {
  artifact: undefined,
  dirty: false,
  open: (artifact: ProfileChatArtifact) => void openBesidePage({ kind: 'artifact', artifact }),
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
  const artifacts = useChatStore(
    useShallow((state) =>
      activeThread(state).messages.flatMap((message) => message.artifacts ?? []),
    ),
  );

  const askAssistant = useMemo<AskAssistant | undefined>(
    () => (agent ? (text, file) => prefillDraft(workspace, text, file) : undefined),
    [agent, workspace],
  );
  const panel = useArtifactPanel({ onAskAssistant: askAssistant });
  const shownKey = useRef(key);
  const followThread = useEffectEvent(() => {
    if (shownKey.current !== key) panel.close();
    shownKey.current = key;
  });
  useEffect(() => followThread(), [key]);

  const hasPane = pane !== undefined;
  useEffect(() => {
    if (!hasPane) return undefined;
    useReviewPane.setState({ askAssistant });
    return () => useReviewPane.setState({ askAssistant: undefined });
  }, [hasPane, askAssistant]);
  useEffect(() => pane?.refresh(artifacts), [pane, artifacts]);

  /**
   * Opens a new artifact in a background tab, so that the user can continue reading. If the pane is closed, it stays
   * closed.
   */
  const inBackground = (artifact: ProfileChatArtifact) =>
    pane?.isOpen && openBesidePage({ kind: 'artifact', artifact }, { background: true });
  useArtifactAutoOpen(
    pane ? { ...inPane, open: inBackground } : panel,
    artifacts,
    key,
    answering && kind !== 'panel',
  );
  return { panel: hasPane ? undefined : panel, opener: hasPane ? inPane : panel };
}
