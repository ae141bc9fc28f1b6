import { randomUuid } from '#base/random.ts';
import { type Draft, emptyDraft } from '../drafts/draft.ts';
import type { ChatInput, ChatInputReference } from '../input.ts';
import type {
  ProfileChatArtifact,
  ProfileChatReference,
  ProfileChatToolCall,
  ProfileChatToolProposal,
} from '../records.ts';

/** A message of a thread, as the chat shows it. */
export interface ChatMessageView {
  id: string;
  role: 'user' | 'assistant';
  text: string;
  /** What the user has attached. */
  inputReferences?: ChatInputReference[];
  /** The time of the message in milliseconds since the epoch. */
  at: number;
  /**
   * The ids of the proposals that existed when the user asked this question. Undefined for questions that were loaded
   * from the service.
   */
  passedOver?: string[];
  /** Set while the answer is streaming. */
  pending?: boolean;
  status?: 'stopped' | 'failed' | 'completed';
  /** How often the question was sent again because the service was busy. */
  retryAttempt?: number;
  references?: ProfileChatReference[];
  toolCalls?: ProfileChatToolCall[];
  artifacts?: ProfileChatArtifact[];
}

/** A turn in which the assistant is answering a question or executing a proposal. */
export interface RunningTurn {
  state: 'running';
  control: AbortController;
  /** The key under which the question was sent. */
  idempotencyKey?: string;
  proposalId?: string;
  /** Set when the user has discarded the proposal. */
  discards?: boolean;
}

/** The running turn of a thread, or the last turn if the user can continue or retry it. */
export type Turn =
  | RunningTurn
  /** The user can continue the answer. */
  | { state: 'stopped'; input: ChatInput }
  /** The user has stopped the question before the service received it. */
  | { state: 'unsent'; input: ChatInput; idempotencyKey?: undefined }
  /** The user can retry the question. If the service may still be working on the question, `idempotencyKey` is set. */
  | { state: 'failed'; input: ChatInput; idempotencyKey?: string };

/** An error, as the user sees it. */
export interface ChatFailure {
  message: string;
  diagnostics?: string;
  /** What the user can do: send the question again, or connect a service that the assistant needs. */
  remedy?: 'retry' | 'connect';
}

export interface ProposalError extends ChatFailure {
  proposalId: string;
}

/** A thread with the assistant, as this page knows it. */
export interface ChatThread {
  /** Identifies the thread on this page. Stays the same when the service creates the thread and sets `threadId`. */
  key: string;
  threadId?: string;
  /** Undefined for a personal thread. */
  projectId?: string;
  title: string;
  /** Set when the user has chosen the title. */
  titleCustomized?: boolean;
  archived?: boolean;
  messages: ChatMessageView[];
  proposals: ProfileChatToolProposal[];
  /** Times in milliseconds since the epoch. */
  createdAt: number;
  updatedAt: number;
  /** How many messages the service had stored before the first question from this page. */
  countBefore?: number;
  /** Set when the stored messages have been loaded. */
  historyLoaded: boolean;
  /** Why the stored messages couldn't be loaded. */
  historyError?: unknown;
  /** What the user is writing in this thread. */
  draft: Draft;
  /** Aborts the uploads and other preparations of a question. Set only while they are running. */
  preparing?: AbortController;
  /**
   * The text of the last question from the text field. It is kept until the service has received the question, so that
   * a lost question can be restored.
   */
  unreceivedText?: string;
  /** Undefined before the first question, and after a complete answer. */
  turn?: Turn;
  /** Why the last turn failed. */
  failure?: ChatFailure;
  /** The request to stop the last turn. Undefined once the service has responded. */
  stopping?: Promise<unknown>;
  proposalError?: ProposalError;
}

export const isAnswering = ({ turn }: Pick<ChatThread, 'turn'>): boolean =>
  turn?.state === 'running';

/** Returns the last turn if its question can be sent again. */
export const unansweredTurn = ({ turn }: Pick<ChatThread, 'turn'>) =>
  turn?.state === 'failed' || turn?.state === 'unsent' ? turn : undefined;

/** Whether a question is being prepared or answered. */
export const isAtWork = (thread: ChatThread): boolean =>
  isAnswering(thread) || thread.preparing !== undefined;

/** Aborts the running turn and the preparation of the next question. */
export function stopThread({ turn, preparing }: ChatThread): void {
  if (turn?.state === 'running') turn.control.abort();
  preparing?.abort();
}

export const runningTurn = (fields: Partial<RunningTurn>): RunningTurn => ({
  state: 'running',
  control: new AbortController(),
  ...fields,
});

/** Creates an empty thread that only this page knows. */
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
    draft: emptyDraft,
  };
}

/** Returns the messages with another id for the last question: the key with which the question is sent again. */
export function withQuestionId(messages: ChatMessageView[], id: string): ChatMessageView[] {
  const index = messages.findLastIndex(({ role }) => role === 'user');
  return index < 0 ? messages : messages.with(index, { ...messages[index]!, id });
}
