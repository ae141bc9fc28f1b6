import { randomUuid } from '#base/random.ts';
import type { ChatInput, ChatInputReference } from '../input.ts';
import type {
  ProfileChatArtifact,
  ProfileChatReference,
  ProfileChatToolCall,
  ProfileChatToolProposal,
} from '../records.ts';

/** One message of a thread as the thread shows it. */
export interface ChatMessageView {
  id: string;
  role: 'user' | 'assistant';
  text: string;
  /** What the user attached. */
  inputReferences?: ChatInputReference[];
  /** In milliseconds since the epoch. */
  at: number;
  /** The answer is still coming. */
  pending?: boolean;
  status?: 'stopped' | 'failed' | 'completed';
  references?: ProfileChatReference[];
  toolCalls?: ProfileChatToolCall[];
  artifacts?: ProfileChatArtifact[];
}

/** A turn that the user stopped and may continue. */
export interface StoppedTurn {
  input: ChatInput;
  /** The part of the answer that was kept, if there was any. */
  messageId?: string;
}

export interface ProposalError {
  proposalId: string;
  /** For the user. */
  message: string;
  diagnostics: string;
}

/** Why the last turn failed. */
export interface ChatFailure {
  /** What the user is told. */
  chatError?: string;
  chatErrorDiagnostics?: string;
  /** False when the same must not be offered again. */
  chatErrorRetryable?: boolean;
  /** A quota is used up. */
  chatErrorQuota?: boolean;
  /** A connector that the assistant needs is not connected. */
  chatErrorConnector?: boolean;
}

/** What to send again after a failed turn. */
export interface FailedTurn {
  failedQuestion?: string;
  failedInput?: ChatInput;
  /** Present while the service may still be at work on the turn: it goes on under the same key. */
  failedIdempotencyKey?: string;
}

/** A thread with the assistant as this client knows it. */
export interface ChatThread extends ChatFailure, FailedTurn {
  /** Never changes, also when the service gives the thread an id of its own. */
  key: string;
  remoteId?: string;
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
  /** How many messages the service had before anything was said here. */
  countBefore?: number;
  /** The messages that the service keeps are here. */
  historyLoaded: boolean;
  /** Why they could not be loaded. */
  historyError?: unknown;
  /** The assistant is answering, or carries out a proposal. */
  chatting: boolean;
  resolvingProposalId?: string;
  stoppedTurn?: StoppedTurn;
  proposalError?: ProposalError;
  /** How often a turn has been sent again, while the service is busy. */
  chatRetryAttempt?: number;
}

/** A thread that nobody has written in yet. */
export function newChatThread(projectId?: string): ChatThread {
  const now = Date.now();
  return {
    key: randomUuid(),
    projectId,
    title: '',
    messages: [],
    proposals: [],
    createdAt: now,
    updatedAt: now,
    historyLoaded: true,
    chatting: false,
  };
}
