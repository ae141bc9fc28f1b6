import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { currentUserId } from '#transport/session/currentUser.ts';
import type { ChatInput } from '../input.ts';
import type { ChatFailure, ChatThread } from '../threads/thread.ts';

/** What the service needs to go on with a turn instead of taking a new one. */
export interface TurnUnderWay {
  idempotencyKey: string;
  /** Absent until the service has a thread for it. */
  sessionId?: string;
  /** Of the thread on the page that asked. */
  threadKey?: string;
  input: ChatInput;
  /** In milliseconds since the epoch. */
  rememberedAt?: number;
  /** What its writer was told. It is not sent again before they ask for it. */
  failure?: ChatFailure;
}

interface UserTurns {
  userId?: number;
  /** The newest of each thread. */
  turns: TurnUnderWay[];
}

/** As a window has it that was open before the last update. */
interface EarlierFailure {
  chatError: string;
  chatErrorRetryable?: boolean;
}

const failureIn = (failure?: ChatFailure | EarlierFailure): ChatFailure | undefined =>
  failure && 'chatError' in failure
    ? { message: failure.chatError, remedy: failure.chatErrorRetryable ? 'retry' : undefined }
    : failure;

/** They last as long as the window, so that a page that is loaded again goes on with them. */
const stored = storedRecord(
  'vorlane.chat.turns',
  (value): UserTurns =>
    isRecord(value) && Array.isArray(value.turns) ? (value as unknown as UserTurns) : { turns: [] },
  () => window.sessionStorage,
);

/** Nobody asks what somebody else has written before them. */
function readOwn(): TurnUnderWay[] {
  const { userId, turns } = stored.read();
  if (userId !== currentUserId()) return [];
  return turns.map((turn) => ({ ...turn, failure: failureIn(turn.failure) }));
}

function write(turns: TurnUnderWay[]): void {
  if (turns.length > 0) stored.write({ userId: currentUserId(), turns });
  else stored.remove();
}

export const turnUnderWay = (sessionId: string): TurnUnderWay | undefined =>
  readOwn().find((turn) => turn.sessionId === sessionId);

/** Those that the service has no thread for, the newest first. */
export const firstTurnsUnderWay = (): TurnUnderWay[] =>
  readOwn()
    .filter(({ sessionId }) => sessionId === undefined)
    .toReversed();

export const forgetTurn = (idempotencyKey: string): void =>
  write(readOwn().filter((turn) => turn.idempotencyKey !== idempotencyKey));

/** Whoever deletes a thread takes back what was asked in it. */
export function forgetTurnsOf({ threadId, messages }: ChatThread): void {
  const asked = new Set(messages.map(({ id }) => id));
  const isAbsentFrom = ({ sessionId, idempotencyKey }: TurnUnderWay) =>
    !asked.has(idempotencyKey) && (!threadId || sessionId !== threadId);
  write(readOwn().filter(isAbsentFrom));
}

export function rememberTurn(turn: TurnUnderWay): void {
  const isSameThread = ({ sessionId, threadKey }: TurnUnderWay) =>
    sessionId === turn.sessionId && (sessionId !== undefined || threadKey === turn.threadKey);
  const others = readOwn().filter(
    (each) => each.idempotencyKey !== turn.idempotencyKey && !isSameThread(each),
  );
  write([...others, { ...turn, rememberedAt: Date.now() }]);
}

export const forgetAllTurns = (): void => stored.remove();
