import { storedText } from '#base/stored.ts';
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
  executionMode: ExecutionMode;
}

export const storedExecutionMode = storedText('vorlane.chat.executionMode');

export function firstChatState(): ChatState {
  const thread = newChatThread();
  const mode = storedExecutionMode.read();
  return {
    threads: [thread],
    activeKey: thread.key,
    threadsReady: false,
    threadsError: undefined,
    chatStarters: undefined,
    chatStartersLoading: false,
    executionMode: isExecutionMode(mode) ? mode : 'auto',
  };
}
