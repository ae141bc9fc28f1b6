import { storedText } from '#base/stored.ts';
import { userText } from '#transport/session/userStorage.ts';
import { type ExecutionMode, isExecutionMode } from './executionMode.ts';
import { type ChatThread, newChatThread } from './threads/thread.ts';
import type { ChatStarterBatch } from './starters.ts';

export interface ChatState {
  /** Never empty. */
  threads: ChatThread[];
  /** Of the thread that the chat shows. */
  activeKey: string;
  /** An attempt to load the threads has ended. */
  threadsReady: boolean;
  /** The failure of the last attempt to load the threads. */
  threadsError?: unknown;
  chatStarters?: ChatStarterBatch;
  chatStartersLoading: boolean;
  /** Absent until the user has chosen one on this page. */
  executionMode?: ExecutionMode;
}

/** Each user has their own: the assistant must not act more freely because somebody else was here. */
export const storedExecutionMode = () => userText('executionMode');

/** All users of a device once had the same. It never lets the assistant act more freely than by itself. */
const sharedExecutionMode = storedText('vorlane.chat.executionMode');

export function executionModeOf({ executionMode }: ChatState): ExecutionMode {
  const mode = executionMode ?? storedExecutionMode().read() ?? sharedExecutionMode.read();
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
