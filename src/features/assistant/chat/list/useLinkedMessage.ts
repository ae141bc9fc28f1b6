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

/** Brings the message into view that the address names, and gives its id as long as it stands out. */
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
    // Later messages may move it, which is no reason to go there again.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [messageId, isThere]);
  return isThere && fadedId !== messageId ? messageId : undefined;
}
