import { t } from '#texts/texts.ts';
import type { ChatSessionState } from './sessionState.ts';

/** The thread that the chat shows. */
export const activeSession = ({
  sessions,
  activeKey,
}: {
  sessions: ChatSessionState[];
  activeKey: string;
}): ChatSessionState => sessions.find(({ key }) => key === activeKey) ?? sessions[0]!;

const isKept = ({ remoteSessionId, messages }: ChatSessionState): boolean =>
  remoteSessionId !== undefined || messages.length > 0;

/** Nothing has been asked in it. */
export const isUnused = ({ remoteSessionId, messages, chatting }: ChatSessionState): boolean =>
  !remoteSessionId && messages.length === 0 && !chatting;

export const visibleSessions = ({ sessions }: { sessions: ChatSessionState[] }) =>
  sessions.filter((session) => !session.archived && isKept(session));

export const archivedSessions = ({ sessions }: { sessions: ChatSessionState[] }) =>
  sessions.filter(({ archived, remoteSessionId }) => archived && remoteSessionId !== undefined);

/** The threads of the project; without one, the personal ones. */
export const sessionsOfProject = (sessions: ChatSessionState[], projectId?: string) =>
  sessions.filter((session) => (session.projectId ?? '') === (projectId ?? ''));

/** The newest first. */
export const recentThreads = (sessions: ChatSessionState[], limit?: number) =>
  sessions
    .filter(isKept)
    .toSorted((one, other) => other.updatedAt - one.updatedAt)
    .slice(0, limit);

export const sessionTitle = ({ title }: Pick<ChatSessionState, 'title'>): string =>
  title || t('sessionUi.newChatFallback');
