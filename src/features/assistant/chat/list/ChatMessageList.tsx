import { useEffect, useRef } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { ArrowDownIcon } from '#ui/icons/icons.ts';
import { useScrollFollow } from '#ui/list/useScrollFollow.ts';
import { ChatStandIn } from '../ChatStandIn.tsx';
import { useChatStore } from '../chatStore.ts';
import { emptyDraft } from '../drafts/draft.ts';
import type { ChatThread } from '../threads/thread.ts';
import { activeThread } from '../threads/threadLists.ts';
import { chatErrorMessage } from '../turns/turnFailures.ts';
import type { ChatWorkspace } from '../workspace.ts';
import { Conversation } from './Conversation.tsx';
import { ThreadFailure } from './ThreadFailure.tsx';
import { Welcome } from './Welcome.tsx';

interface ChatMessageListProps {
  workspace: ChatWorkspace;
  /** The id of a message from the URL. */
  messageId: string;
}

/** Shows a spinner while the messages of a thread are loading, or an error if that has failed. */
function AbsentMessages({ thread }: { thread: ChatThread }) {
  const { key, historyError } = thread;
  const hasFailed = historyError !== undefined;
  // Load the messages here, because the store doesn't load them when it shows another thread after a deletion.
  useEffect(() => {
    if (!hasFailed) useChatStore.getState().showThread(key);
  }, [key, hasFailed]);
  return (
    <ChatStandIn
      failure={historyError}
      message={hasFailed ? chatErrorMessage(historyError) : undefined}
      onRetry={() => useChatStore.getState().showThread(key)}
    />
  );
}

export function ChatMessageList({ workspace, messageId }: ChatMessageListProps) {
  const { t } = useTranslation();
  // Replaces the draft with a constant, so that typing doesn't render the messages again.
  const thread = useChatStore(
    useShallow((state) => ({ ...activeThread(state), draft: emptyDraft })),
  );
  const isEmpty = thread.messages.length === 0;
  const scroller = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const scrollFollow = useScrollFollow(scroller, isEmpty);

  const { contentResized, followLatest } = scrollFollow;
  useEffect(() => {
    // After each question, scroll to the end, so that the user sees the answer or the error.
    if (thread.turn && thread.turn.state !== 'stopped') followLatest();
  }, [thread.turn, followLatest]);
  useEffect(() => {
    // Observe the size, because pictures and measured rows change the height without a render of this component.
    const observer = new ResizeObserver(contentResized);
    observer.observe(content.current!);
    observer.observe(scroller.current!);
    return () => observer.disconnect();
  }, [contentResized]);

  return (
    <div className="vl-chat-list">
      <div
        ref={scroller}
        data-profile-chat-scroll=""
        className="relative h-full overflow-y-auto overscroll-contain [scrollbar-gutter:stable_both-edges]"
        onScroll={scrollFollow.onScroll}
        onWheelCapture={scrollFollow.onWheelCapture}
      >
        <div ref={content} className="vl-chat-list__content" data-empty={isEmpty || undefined}>
          {!thread.historyLoaded && <AbsentMessages thread={thread} />}
          {isEmpty && thread.historyLoaded && (
            <>
              <ThreadFailure thread={thread} />
              <Welcome workspace={workspace} />
            </>
          )}
          {!isEmpty && (
            <Conversation
              workspace={workspace}
              thread={thread}
              messageId={messageId}
              stopFollowing={scrollFollow.stop}
            />
          )}
        </div>
      </div>
      {!isEmpty && !scrollFollow.atBottom && (
        <Button
          variant="outline"
          size="icon-sm"
          className="vl-chat-list__latest"
          aria-label={t('chat.scrollToBottom')}
          onClick={scrollFollow.scrollToBottom}
        >
          <ArrowDownIcon size={17} />
        </Button>
      )}
    </div>
  );
}
