import { type ChatState, storedExecutionMode } from './chatState.ts';
import { type ExecutionMode, isExecutionMode } from './executionMode.ts';
import { historyActions } from './threads/historyActions.ts';
import { mergeArtifact } from './merging.ts';
import { proposalActions } from './proposalActions.ts';
import type { ProfileChatArtifact } from './records.ts';
import { createRunningTurns } from './turns/runningTurns.ts';
import { starterActions } from './starterActions.ts';
import type { ChatMessageView } from './threads/sessionState.ts';
import { threadListActions } from './threads/threadListActions.ts';
import { threadsIn } from './threads/threads.ts';
import { turnActions } from './turns/turnActions.ts';
import { forgetAllTurns } from './turns/turnsUnderWay.ts';

/** The threads of the profile store, and what can be done with them. */
export function createChatSlice(
  set: (change: Partial<ChatState>) => void,
  get: () => ChatState,
  signal: AbortSignal,
  /** Called when a turn begins; what it gives, when the turn has been answered. */
  beginLearning: () => () => void,
) {
  const threads = threadsIn(set, get);
  const running = createRunningTurns();
  signal.addEventListener('abort', () => {
    running.abortAll();
    forgetAllTurns();
  });
  const { resumeTurn, ...turns } = turnActions(threads, running, beginLearning);
  const { resumeFirstQuestion, ...history } = historyActions(threads, resumeTurn);
  const { loadSessions, ...list } = threadListActions(threads, running, signal);

  return {
    ...list,
    ...history,
    ...turns,
    ...proposalActions(threads, running),
    ...starterActions(threads, signal),

    /** A failure stays in the state. */
    loadSessions(): Promise<void> {
      resumeFirstQuestion();
      return loadSessions();
    },

    /** A turn keeps the mode in which it began. */
    setExecutionMode(executionMode: ExecutionMode): void {
      if (!isExecutionMode(executionMode) || get().sessions.some(({ chatting }) => chatting))
        return;
      storedExecutionMode.write(executionMode);
      set({ executionMode });
    },

    /** Shows the newest state of a file wherever a thread names it. */
    replaceArtifact(artifact: ProfileChatArtifact): void {
      const isNamedIn = ({ artifacts }: ChatMessageView) =>
        artifacts?.some(({ artifact_id }) => artifact_id === artifact.artifact_id);
      const renewed = (message: ChatMessageView) =>
        isNamedIn(message)
          ? { ...message, artifacts: mergeArtifact(message.artifacts!, artifact) }
          : message;
      set({
        sessions: get().sessions.map((session) =>
          session.messages.some(isNamedIn)
            ? { ...session, messages: session.messages.map(renewed) }
            : session,
        ),
      });
    },
  };
}
