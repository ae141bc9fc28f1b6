import { isRecord } from '#base/isRecord.ts';
import { userRecord } from '#transport/session/userStorage.ts';
import type { ChatInput } from '../input.ts';

/** A turn that hasn't ended. Stored in this tab, so that the turn continues with the same key after a reload. */
interface TurnUnderWay {
  idempotencyKey: string;
  input: ChatInput;
  /** In milliseconds since 1970. */
  sentAt: number;
}

/** The newest turn at each place (see `placeOf`). */
const storedTurns = () =>
  userRecord(
    'turnsUnderWay',
    (stored) => (isRecord(stored) ? stored : {}) as Partial<Record<string, TurnUnderWay>>,
    { inTab: true },
  );

export const turnUnderWay = (place: string): TurnUnderWay | undefined =>
  storedTurns().read()[place];

export function forgetTurn(idempotencyKey: string): void {
  const turns = Object.entries(storedTurns().read());
  const others = turns.filter(([, turn]) => turn?.idempotencyKey !== idempotencyKey);
  storedTurns().write(Object.fromEntries(others));
}

/** Stores a turn, or moves it to the place that its thread has now. */
export function rememberTurn(place: string, turn: Omit<TurnUnderWay, 'sentAt'>): void {
  forgetTurn(turn.idempotencyKey);
  storedTurns().write({ ...storedTurns().read(), [place]: { ...turn, sentAt: Date.now() } });
}
