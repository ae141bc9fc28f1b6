import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { currentUserId } from '#transport/session/currentUser.ts';
import type { ChatInput } from '../input.ts';
import type { ChatFailure, ChatThread } from '../threads/thread.ts';

/** A turn that is stored until it has ended, so that a reloaded page can resume it. */
export interface TurnUnderWay {
  idempotencyKey: string;
  /** Undefined until the service has created the thread. */
  sessionId?: string;
  /** The key of the thread on the page that sent the question. */
  threadKey?: string;
  input: ChatInput;
  /** The time when the turn was stored, in milliseconds since the epoch. */
  rememberedAt?: number;
  /** Set if the turn has failed. The question is then sent again only by the user. */
  failure?: ChatFailure;
}

interface UserTurns {
  userId?: number;
  /** The newest turn of each thread. */
  turns: TurnUnderWay[];
}

/** A failure in the format of older client versions. */
interface EarlierFailure {
  chatError: string;
  chatErrorRetryable?: boolean;
}

const failureIn = (failure?: ChatFailure | EarlierFailure): ChatFailure | undefined =>
  failure && 'chatError' in failure
    ? { message: failure.chatError, remedy: failure.chatErrorRetryable ? 'retry' : undefined }
    : failure;

/** Stored in the session storage, because only this window may resume the turns. */
const stored = storedRecord(
  'vorlane.chat.turns',
  (value): UserTurns =>
    isRecord(value) && Array.isArray(value.turns) ? (value as unknown as UserTurns) : { turns: [] },
  () => window.sessionStorage,
);

/** Returns the turns of the signed-in user. Turns of another user in the same window must never be sent. */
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

/** Returns the turns whose thread the service hasn't created yet, with the newest first. */
export const firstTurnsUnderWay = (): TurnUnderWay[] =>
  readOwn()
    .filter(({ sessionId }) => sessionId === undefined)
    .toReversed();

export const forgetTurn = (idempotencyKey: string): void =>
  write(readOwn().filter((turn) => turn.idempotencyKey !== idempotencyKey));

/** Removes all turns of a deleted thread, so that none of them is sent after a reload. */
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
