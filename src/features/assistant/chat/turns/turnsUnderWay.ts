import { storedRecord } from '#base/stored.ts';
import type { ChatInput } from '../input.ts';

/** What the service needs to go on with a turn instead of taking a new one. */
export interface TurnUnderWay {
  idempotencyKey: string;
  /** Absent until the service has a thread for it. */
  sessionId?: string;
  input: ChatInput;
}

/** The newest of each thread. They last as long as the window, so that a page that is loaded again goes on with them. */
const stored = storedRecord(
  'vorlane.chat.turns',
  (value) => (Array.isArray(value) ? (value as TurnUnderWay[]) : []),
  () => window.sessionStorage,
);

/** The turn of a thread, or the one that has none yet. */
export const turnUnderWay = (sessionId?: string): TurnUnderWay | undefined =>
  stored.read().find((turn) => turn.sessionId === sessionId);

export function forgetTurn(idempotencyKey: string): void {
  const others = stored.read().filter((turn) => turn.idempotencyKey !== idempotencyKey);
  if (others.length > 0) stored.write(others);
  else stored.remove();
}

export function rememberTurn(turn: TurnUnderWay): void {
  forgetTurn(turn.idempotencyKey);
  stored.write([...stored.read().filter(({ sessionId }) => sessionId !== turn.sessionId), turn]);
}

export const forgetAllTurns = (): void => stored.remove();
