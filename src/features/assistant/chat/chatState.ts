import { storedText } from '#base/stored.ts';
import { type ExecutionMode, isExecutionMode } from './executionMode.ts';
import { type ChatSessionState, newChatSession } from './threads/sessionState.ts';
import type { ChatStarterBatch } from './starters.ts';

export interface ChatState {
  /** Never empty. */
  sessions: ChatSessionState[];
  /** Of the thread that the chat shows. */
  activeKey: string;
  /** An attempt to load the threads has ended. */
  sessionsReady: boolean;
  /** The failure of the last attempt to load the threads. */
  sessionsError?: unknown;
  chatStarters?: ChatStarterBatch;
  chatStartersLoading: boolean;
  executionMode: ExecutionMode;
}

export const storedExecutionMode = storedText('vorlane.chat.executionMode');

export function firstChatState(): ChatState {
  const session = newChatSession();
  const mode = storedExecutionMode.read();
  return {
    sessions: [session],
    activeKey: session.key,
    sessionsReady: false,
    sessionsError: undefined,
    chatStarters: undefined,
    chatStartersLoading: false,
    executionMode: isExecutionMode(mode) ? mode : 'auto',
  };
}
