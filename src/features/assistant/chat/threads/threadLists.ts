import { t } from '#i18n/texts.ts';
import { type ChatThread, isAtWork } from './thread.ts';

/** Returns the thread that the chat shows. */
export const activeThread = ({
  threads,
  activeKey,
}: {
  threads: ChatThread[];
  activeKey: string;
}): ChatThread => threads.find(({ key }) => key === activeKey) ?? threads[0]!;

const isKept = ({ threadId, messages }: ChatThread): boolean =>
  threadId !== undefined || messages.length > 0;

/** Whether no question was asked in the thread, and none is being prepared. */
export const isUnused = (thread: ChatThread): boolean =>
  !thread.threadId && thread.messages.length === 0 && !isAtWork(thread);

export const visibleThreads = ({ threads }: { threads: ChatThread[] }) =>
  threads.filter((thread) => !thread.archived && isKept(thread));

export const archivedThreads = ({ threads }: { threads: ChatThread[] }) =>
  threads.filter(({ archived, threadId }) => archived && threadId !== undefined);

/** Returns the threads of a project, or the personal threads if `projectId` is undefined. */
export const threadsOfProject = (threads: ChatThread[], projectId?: string) =>
  threads.filter((thread) => (thread.projectId ?? '') === (projectId ?? ''));

/** Returns the threads that the service knows or that have messages, the newest first. */
export const recentThreads = (threads: ChatThread[], limit?: number) =>
  threads
    .filter(isKept)
    .toSorted((one, other) => other.updatedAt - one.updatedAt)
    .slice(0, limit);

export const threadTitle = ({ title }: Pick<ChatThread, 'title'>): string =>
  title || t('sessionUi.newChatFallback');
