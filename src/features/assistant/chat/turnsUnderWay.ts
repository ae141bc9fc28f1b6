import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import type { ChatInput } from './input.ts';

/** What the service needs to go on with a turn instead of taking a new one. */
export interface TurnUnderWay {
  idempotencyKey: string;
  input: ChatInput;
}

/** By thread. They last as long as the window, so that a page that is loaded again goes on with them. */
const stored = storedRecord(
  'vorlane.chat.turns',
  (value) => (isRecord(value) ? value : {}) as Record<string, TurnUnderWay>,
  () => window.sessionStorage,
);

export const turnUnderWay = (sessionId: string): TurnUnderWay | undefined =>
  stored.read()[sessionId];

export function rememberTurn(sessionId: string | undefined, turn: TurnUnderWay): void {
  if (sessionId) stored.write({ ...stored.read(), [sessionId]: turn });
}

export function forgetTurn(sessionId: string | undefined): void {
  const { [sessionId ?? '']: _ended, ...others } = stored.read();
  if (Object.keys(others).length > 0) stored.write(others);
  else stored.remove();
}

export const forgetAllTurns = (): void => stored.remove();
