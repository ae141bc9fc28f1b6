import { useMemo, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { MomentContext } from '#routing/assistantTask.ts';
import { useElementWidth } from '#ui/geometry/useElementWidth.ts';
import { ArtifactPanelContext } from '../artifacts/artifactPanelContext.ts';
import { ArtifactSidePanel } from '../artifacts/ArtifactSidePanel.tsx';
import { useArtifactPanelLayout } from '../artifacts/useArtifactPanelLayout.ts';
import { openBesidePage, OpenBesideContext, opensNothing } from '../reviewPane.ts';
import { usePendingMeeting } from './meeting/usePendingMeeting.ts';
import { ChatColumn } from './page/ChatColumn.tsx';
import { ThreadList } from './page/ThreadList.tsx';
import { useAssistantTask } from './page/useAssistantTask.ts';
import { useChatContent } from './page/useChatContent.ts';
import { useChatWorkspace } from './page/useChatWorkspace.ts';
import { useComposerFocus } from './page/useComposerFocus.ts';
import { useProposalRefresh } from './page/useProposalRefresh.ts';
import { useThreadArtifacts } from './page/useThreadArtifacts.ts';
import { useThreadRouting } from './page/useThreadRouting.ts';
import type { ChatPlace } from './place.ts';
import { useActiveThread } from './threads/useActiveThread.ts';
import './chat.css';

/**
 * The width in pixels from which the list of threads is shown beside the chat. On narrower pages, the list opens in a
 * sheet.
 */
const roomForList = 958;

interface ProfileChatPageProps {
  kind: ChatPlace['kind'];
  projectId?: string;
  /** The id of the thread from the URL. Empty for a new thread. */
  threadId?: string;
  /** The id of a message from the URL. The chat scrolls to this message. */
  messageId?: string;
  /** The moment that the user is looking at. The chat attaches this moment to the next question. */
  defaultMomentReference?: MomentContext;
  /** The element for the chat's buttons if the chat is in a panel. */
  historyContainer?: HTMLElement | null;
}

/** Shows the chat with the assistant as a page, as a thread of the workspace, or in a panel. */
export default function ProfileChatPage({
  kind,
  projectId,
  threadId = '',
  messageId = '',
  defaultMomentReference: defaultMoment,
  historyContainer,
}: ProfileChatPageProps) {
  const { t } = useTranslation();
  const place = useMemo<ChatPlace>(
    () => ({ kind, projectId, defaultMoment }),
    [kind, projectId, defaultMoment],
  );
  const workspace = useChatWorkspace(place);
  const thread = useActiveThread();
  const urlThread = useThreadRouting(place, threadId);
  useChatContent(workspace);
  useAssistantTask(workspace);
  usePendingMeeting(place, threadId);
  useProposalRefresh();
  useComposerFocus(kind === 'thread');

  const [root, setRoot] = useState<HTMLElement | null>(null);
  const [measure, width] = useElementWidth();
  const { panel, opener } = useThreadArtifacts(workspace);
  const isFileOpen = panel?.artifact !== undefined;
  const compact = kind === 'panel';
  const layout = useArtifactPanelLayout(root, isFileOpen && !compact);
  const split = isFileOpen && layout.split && !compact;
  const railed = kind === 'page' && width >= roomForList;

  return (
    <OpenBesideContext value={kind === 'thread' ? openBesidePage : opensNothing}>
      <ArtifactPanelContext value={opener}>
        <div ref={setRoot} className="vl-chat">
          <div ref={measure} className="flex min-w-0 flex-1">
            {railed && !split && (
              <aside aria-label={t('chat.sessions')} className="vl-chat-rail">
                <ThreadList beside place={place} />
              </aside>
            )}
            <ChatColumn
              key={thread.key}
              workspace={workspace}
              urlThread={urlThread}
              messageId={messageId}
              railed={railed}
              actionsPlace={historyContainer}
            />
          </div>
          {panel && <ArtifactSidePanel panel={panel} layout={{ ...layout, split, compact }} />}
        </div>
      </ArtifactPanelContext>
    </OpenBesideContext>
  );
}
