import { useEffect, useRef } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { ArrowDownIcon } from '#ui/icons/icons.ts';
import { useScrollFollow } from '#ui/list/useScrollFollow.ts';
import { ChatStandIn } from '../ChatStandIn.tsx';
import { useChatStore } from '../chatStore.ts';
import { nothingNext } from '../threads/nextQuestion.ts';
import { activeThread } from '../threads/threadLists.ts';
import type { ChatThread } from '../threads/thread.ts';
import { chatErrorMessage } from '../turns/turnFailures.ts';
import type { ChatWorkspace } from '../workspace.ts';
import { Conversation } from './Conversation.tsx';
import { ThreadFailure } from './ThreadFailure.tsx';
import { Welcome } from './Welcome.tsx';

interface ChatMessageListProps {
  workspace: ChatWorkspace;
  /** The message that the address names. */
  messageId: string;
}

/** Stands for the messages of a thread while they are on their way, or when they could not be loaded. */
function AbsentMessages({ thread }: { thread: ChatThread }) {
  const { key, historyError } = thread;
  const hasFailed = historyError !== undefined;
  // Nobody has chosen a thread that takes the place of a deleted one.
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

/** What has been said in the thread that is shown. */
export function ChatMessageList({ workspace, messageId }: ChatMessageListProps) {
  const { t } = useTranslation();
  // What the user writes changes nothing of what was said.
  const thread = useChatStore(
    useShallow((state) => ({ ...activeThread(state), next: nothingNext })),
  );
  const isEmpty = thread.messages.length === 0;
  const scroller = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const follow = useScrollFollow(scroller, isEmpty);

  const { contentResized, followLatest } = follow;
  useEffect(() => {
    // Whoever asks wants to see the answer, wherever they were reading, or why there is none.
    if (thread.turn && thread.turn.state !== 'stopped') followLatest();
  }, [thread.turn, followLatest]);
  useEffect(() => {
    // Rows are measured, and pictures come, without a word to this component.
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
        className="h-full overflow-y-auto overscroll-contain"
        onScroll={follow.onScroll}
        onWheelCapture={follow.onWheelCapture}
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
              stopFollowing={follow.stop}
            />
          )}
        </div>
      </div>
      {!isEmpty && !follow.atBottom && (
        <Button
          variant="outline"
          size="icon-sm"
          className="vl-chat-list__latest"
          aria-label={t('chat.scrollToBottom')}
          onClick={follow.scrollToBottom}
        >
          <ArrowDownIcon size={17} />
        </Button>
      )}
    </div>
  );
}
