import { userText } from '#transport/session/userStorage.ts';
import { type ExecutionMode, isExecutionMode } from './executionMode.ts';
import type { ChatStarterBatch } from './starters.ts';
import { type ChatThread, newChatThread } from './threads/thread.ts';

export interface ChatState {
  /** Contains at least one thread, which may be new and empty. */
  threads: ChatThread[];
  /** The key of the thread that the chat shows. */
  activeKey: string;
  /** Set when the first threads have loaded, or when loading has failed. */
  threadsReady: boolean;
  /** Why the last attempt to load the threads failed. */
  threadsError?: unknown;
  chatStarters?: ChatStarterBatch;
  chatStartersLoading: boolean;
  /**
   * The mode that the user has chosen since the page was loaded. If undefined, `executionModeOf` reads the stored mode.
   */
  executionMode?: ExecutionMode;
}

/** The mode is stored for each user, because it decides how freely the assistant may act. */
export const storedExecutionMode = () => userText('executionMode');

export function executionModeOf({ executionMode }: ChatState): ExecutionMode {
  const mode = executionMode ?? storedExecutionMode().read();
  return isExecutionMode(mode) ? mode : 'auto';
}

export function firstChatState(): ChatState {
  const thread = newChatThread();
  return {
    threads: [thread],
    activeKey: thread.key,
    threadsReady: false,
    threadsError: undefined,
    chatStarters: undefined,
    chatStartersLoading: false,
    executionMode: undefined,
  };
}
