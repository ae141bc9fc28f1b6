import '#base/unbuilt.ts';
import type { ProfileChatToolProposal } from './records.ts';

export interface ChatMessageView {
  id: string;
  role: 'user' | 'assistant';
  text: string;
}

/** A thread with the assistant as this client knows it. */
export interface ChatSessionState {
  /** Never changes, also when the service gives the thread an id of its own. */
  key: string;
  remoteSessionId?: string;
  /** Absent for a personal thread. */
  projectId?: string;
  title: string;
  /** The user chose the title. */
  titleCustomized?: boolean;
  archived?: boolean;
  messages: ChatMessageView[];
  proposals: ProfileChatToolProposal[];
  /** In milliseconds since the epoch. */
  createdAt: number;
  updatedAt: number;
  /** The assistant is answering. */
  chatting: boolean;
  /** What the user was told of the last failure. */
  chatError?: string;
}
