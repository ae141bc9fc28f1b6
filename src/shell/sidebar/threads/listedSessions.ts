import type { ChatSessionState } from '#features/assistant/chat/threads/sessionState.ts';

const listedFields = [
  'key',
  'remoteSessionId',
  'projectId',
  'title',
  'archived',
  'updatedAt',
  'chatting',
  'chatError',
  'proposals',
] as const;

const looksSame = (one: ChatSessionState, other?: ChatSessionState): boolean =>
  one === other || listedFields.every((field) => one[field] === other?.[field]);

/** Selects the threads for a list of them. An answer that grows, word by word, gives the same list again. */
export function listedSessions() {
  let listed: ChatSessionState[] = [];
  return ({ sessions }: { sessions: ChatSessionState[] }): ChatSessionState[] => {
    const same =
      sessions.length === listed.length &&
      sessions.every((session, index) => looksSame(session, listed[index]));
    if (!same) listed = sessions;
    return listed;
  };
}
