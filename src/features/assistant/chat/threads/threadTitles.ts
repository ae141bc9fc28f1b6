import { useChatStore } from '../chatStore.ts';
import type { ChatSessionState } from './sessionState.ts';

/** In milliseconds. The service takes its time to find a title. */
const lookAfter = [4000, 12_000];

const hasFirstAnswer = (before: ChatSessionState | undefined, now: ChatSessionState): boolean =>
  before?.chatting === true &&
  !now.chatting &&
  now.remoteSessionId !== undefined &&
  now.chatError === undefined &&
  !now.titleCustomized &&
  now.messages.filter(({ role }) => role === 'user').length === 1;

/** Takes over the titles that the service finds for new threads. Gives the end of that. */
export function watchThreadTitles(): () => void {
  const timers = new Set<ReturnType<typeof setTimeout>>();

  function lookForTitle({ key, title }: ChatSessionState): void {
    const { sessions, loadSessions, loadProjectSessions } = useChatStore.getState();
    const session = sessions.find((each) => each.key === key);
    if (!session?.remoteSessionId || session.titleCustomized || session.title !== title) return;
    const { projectId } = session;
    if (projectId) void loadProjectSessions(projectId).catch(() => {});
    else void loadSessions();
  }

  const stop = useChatStore.subscribe(({ sessions }, before) => {
    if (sessions === before.sessions) return;
    for (const session of sessions) {
      const known = before.sessions.find(({ key }) => key === session.key);
      if (known === session || !hasFirstAnswer(known, session)) continue;
      for (const delay of lookAfter) {
        const timer = setTimeout(() => {
          timers.delete(timer);
          lookForTitle(session);
        }, delay);
        timers.add(timer);
      }
    }
  });
  return () => {
    stop();
    timers.forEach(clearTimeout);
  };
}
