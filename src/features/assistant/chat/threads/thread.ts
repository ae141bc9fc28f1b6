import { randomUuid } from '#base/random.ts';
import type { ChatInput, ChatInputReference } from '../input.ts';
import { type NextQuestion, nothingNext } from './nextQuestion.ts';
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
  /** Of a question that was asked here: the proposals that were left undecided for it. */
  passedOver?: string[];
  /** The answer is still coming. */
  pending?: boolean;
  status?: 'stopped' | 'failed' | 'completed';
  /** How often its question has been sent again, while the service is busy. */
  retryAttempt?: number;
  references?: ProfileChatReference[];
  toolCalls?: ProfileChatToolCall[];
  artifacts?: ProfileChatArtifact[];
}

/** The assistant is at work on a question, or carries out a proposal. */
export interface RunningTurn {
  state: 'running';
  control: AbortController;
  /** Of the question. */
  idempotencyKey?: string;
  proposalId?: string;
}

/** What the assistant does in a thread, or what can be done with its last question. */
export type Turn =
  | RunningTurn
  /** The user may have it continued. The part of the answer that was kept has the id. */
  | { state: 'stopped'; input: ChatInput; messageId?: string }
  /** The user stopped it before the service had it: it is in the thread of this page alone. */
  | { state: 'unsent'; input: ChatInput; idempotencyKey?: undefined }
  /** It can be sent again: under the same key where the service may still be at work on it. */
  | { state: 'failed'; input: ChatInput; idempotencyKey?: string };

/** What the user is told of a failure. */
export interface ChatFailure {
  message: string;
  diagnostics?: string;
  /** To ask again, or to connect the service that the assistant needs. */
  remedy?: 'retry' | 'connect';
}

export interface ProposalError extends ChatFailure {
  proposalId: string;
}

/** A thread with the assistant as this client knows it. */
export interface ChatThread {
  /** Never changes, also when the service gives the thread an id of its own. */
  key: string;
  threadId?: string;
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
  next: NextQuestion;
  /** Absent before the first question, and once the last one is answered. */
  turn?: Turn;
  /** Why the last turn failed. */
  failure?: ChatFailure;
  /** The service has not confirmed yet that it has stopped the last turn. */
  stopping?: Promise<unknown>;
  proposalError?: ProposalError;
}

export const isAnswering = ({ turn }: Pick<ChatThread, 'turn'>): boolean =>
  turn?.state === 'running';

/** The last turn, where its question can be asked again. */
export const unansweredTurn = ({ turn }: Pick<ChatThread, 'turn'>) =>
  turn?.state === 'failed' || turn?.state === 'unsent' ? turn : undefined;

/** Whether a question is being answered, or made ready to be sent. */
export const isAtWork = (thread: ChatThread): boolean =>
  isAnswering(thread) || thread.next.preparing !== undefined;

/** Nothing that goes on in the thread is heard of any more. */
export function stopThread({ turn, next }: ChatThread): void {
  if (turn?.state === 'running') turn.control.abort();
  next.preparing?.abort();
}

export const runningTurn = (about: Partial<RunningTurn>): RunningTurn => ({
  state: 'running',
  control: new AbortController(),
  ...about,
});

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
    next: nothingNext,
  };
}

/** The last question under the key by which it is sent anew. */
export function askedAs(messages: ChatMessageView[], id: string): ChatMessageView[] {
  const place = messages.findLastIndex(({ role }) => role === 'user');
  return place < 0 ? messages : messages.with(place, { ...messages[place]!, id });
}
