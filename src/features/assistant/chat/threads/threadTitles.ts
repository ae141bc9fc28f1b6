import { useChatStore } from '../chatStore.ts';
import { type ChatThread, isAnswering } from './thread.ts';

/** When to look for a generated title after an answer. The second time is for slow titles. */
const lookAfterMs = [4000, 12_000];

const hasFirstAnswer = (thread: ChatThread): boolean =>
  !isAnswering(thread) &&
  thread.threadId !== undefined &&
  thread.failure === undefined &&
  !thread.titleCustomized &&
  thread.messages.filter(({ role }) => role === 'user').length === 1;

/** Updates the titles of new threads after the service has generated them. Returns a function that stops this. */
export function watchThreadTitles(): () => void {
  const timers = new Set<ReturnType<typeof setTimeout>>();

  function lookForTitle({ key, title }: ChatThread): void {
    const { threads, loadThreads, loadProjectThreads } = useChatStore.getState();
    const thread = threads.find((each) => each.key === key);
    if (!thread?.threadId || thread.titleCustomized || thread.title !== title) return;
    const { projectId } = thread;
    if (projectId) void loadProjectThreads(projectId).catch(() => {});
    else void loadThreads();
  }

  function awaitTitle(thread: ChatThread): void {
    for (const delay of lookAfterMs) {
      const timer = setTimeout(() => {
        timers.delete(timer);
        lookForTitle(thread);
      }, delay);
      timers.add(timer);
    }
  }

  const stop = useChatStore.subscribe(({ threads }, before) => {
    if (threads === before.threads) return;
    for (const { key } of before.threads.filter(isAnswering)) {
      const thread = threads.find((each) => each.key === key);
      if (thread && hasFirstAnswer(thread)) awaitTitle(thread);
    }
  });
  // A first answer may have ended before this function was called, so check the existing threads, too.
  const isNew = ({ countBefore }: ChatThread) => countBefore === undefined;
  useChatStore.getState().threads.filter(isNew).filter(hasFirstAnswer).forEach(awaitTitle);
  return () => {
    stop();
    timers.forEach(clearTimeout);
  };
}
