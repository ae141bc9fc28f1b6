import { type RefObject, useEffect, useState } from 'react';
import type { ListHandle } from '#ui/list/listProps.ts';
import type { ChatThread } from '../threads/thread.ts';
import type { ChatTimelineEntry } from './timeline.ts';

interface LinkedMessage {
  messageId: string;
  thread: ChatThread;
  timeline: ChatTimelineEntry[];
  list: RefObject<ListHandle | null>;
  stopFollowing: () => void;
}

const highlightForMs = 2400;

/** Scrolls to the message from the URL. Returns the id of the message while it is highlighted. */
export function useLinkedMessage({
  messageId,
  thread,
  timeline,
  list,
  stopFollowing,
}: LinkedMessage): string | undefined {
  const [fadedId, setFadedId] = useState<string>();
  const index = thread.historyLoaded
    ? timeline.findIndex((row) => row.kind === 'message' && row.message.id === messageId)
    : -1;
  const isThere = index >= 0;
  useEffect(() => {
    if (!isThere) return undefined;
    stopFollowing();
    list.current!.scrollToIndex(index);
    const timer = setTimeout(() => setFadedId(messageId), highlightForMs);
    return () => {
      clearTimeout(timer);
      setFadedId(undefined);
    };
    // New messages can change the index, but must not scroll the list again.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [messageId, isThere]);
  return isThere && fadedId !== messageId ? messageId : undefined;
}
