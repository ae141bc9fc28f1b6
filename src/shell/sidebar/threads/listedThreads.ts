import type { ChatThread } from '#features/assistant/chat/threads/thread.ts';

const listedFields = [
  'key',
  'threadId',
  'projectId',
  'title',
  'archived',
  'updatedAt',
  'turn',
  'failure',
  'proposals',
] as const;

const looksSame = (one: ChatThread, other?: ChatThread): boolean =>
  one === other || listedFields.every((field) => one[field] === other?.[field]);

/**
 * Returns a selector for the threads in a list. The array stays the same while an answer is streamed, so that the list
 * doesn't render for each word.
 */
export function listedThreads() {
  let listed: ChatThread[] = [];
  return ({ threads }: { threads: ChatThread[] }): ChatThread[] => {
    const same =
      threads.length === listed.length &&
      threads.every((thread, index) => looksSame(thread, listed[index]));
    if (!same) listed = threads;
    return listed;
  };
}
