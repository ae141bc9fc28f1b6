/*
 * Lays out a chat from top to bottom: header, messages, composer. The place's kind selects the
 * header, and the state of the URL's thread decides whether the chat or a substitute view appears
 * below it. That view covers both loading and a missing thread, but gets a failure and a message
 * just for the missing one.
 */
import { createPortal } from 'react-dom';
import { useTranslation } from '#i18n/texts.ts';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { ChatStandIn } from '../ChatStandIn.tsx';
import { ChatComposer } from '../composer/ChatComposer.tsx';
import { ChatMessageList } from '../list/ChatMessageList.tsx';
import { useProjectName } from '../threads/useProjectName.ts';
import type { ChatWorkspace } from '../workspace.ts';
import { ChatActions } from './ChatActions.tsx';
import { ThreadHeader } from './ThreadHeader.tsx';
import { useComposerClearance } from './useComposerClearance.ts';
import type { UrlThread } from './useThreadRouting.ts';

interface ChatColumnProps {
  workspace: ChatWorkspace;
  urlThread: UrlThread;
  messageId: string;
  railed: boolean;
  /** The element for the chat's buttons if the chat is in a panel. */
  actionsPlace?: HTMLElement | null;
}

/**
 * Tests the cases in order: a thread that can't be shown yet, a thread, a page, and finally a
 * panel. The hooks stand above the first return because React needs them in the same order on each
 * render.
 */
function Header({ workspace, urlThread, railed, actionsPlace }: ChatColumnProps) {
  const { t } = useTranslation();
  const { kind, projectId } = workspace.place;
  const projectName = useProjectName(projectId);
  // While a thread is loading, the previous thread is still active, so don't show its header.
  if (kind === 'thread' && (urlThread.loading || urlThread.missing))
    return <PageHeader className="vl-chat-header" title={t('chat.title')} />;
  if (kind === 'thread') return <ThreadHeader workspace={workspace} />;
  const actions = <ChatActions place={workspace.place} railed={railed} />;
  if (kind === 'page') {
    // An empty name falls back to the general title too, as `||` is used instead of `??`.
    const title = projectName || t('chat.title');
    return <PageHeader className="vl-chat-header" title={title} actions={actions} />;
  }
  // Without an element to hold them, the buttons appear in a row above the messages instead.
  return actionsPlace ? (
    createPortal(actions, actionsPlace)
  ) : (
    <div className="flex justify-end px-2">{actions}</div>
  );
}

/** Shows one thread with its header, its messages and the composer. */
export function ChatColumn(column: ChatColumnProps) {
  const { t } = useTranslation();
  const { workspace, urlThread, messageId } = column;
  // The clearance is switched off in a panel. The hook is still called there, since hooks must not
  // be conditional.
  const measureComposer = useComposerClearance(workspace.place.kind !== 'panel');
  return (
    <div className="flex min-w-0 flex-1 flex-col">
      <Header {...column} />
      {urlThread.missing || urlThread.loading ? (
        <ChatStandIn
          failure={urlThread.missing ? urlThread.failure : undefined}
          message={urlThread.missing ? t('chat.threadMissing') : undefined}
          onRetry={urlThread.open}
        />
      ) : (
        <>
          <ChatMessageList workspace={workspace} messageId={messageId} />
          <div ref={measureComposer} className="vl-chat-foot">
            <ChatComposer workspace={workspace} />
          </div>
        </>
      )}
    </div>
  );
}
