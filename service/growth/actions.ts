import type { Store } from '../store.ts';
import { isPlayable, recordingsAmong } from '../upload/recording.ts';
import { dayNumber, growthNow } from './days.ts';

/** An action of a user that counts in the growth programme. Each action counts only once. */
export interface CountedAction {
  uid: number;
  kind: 'check-in' | 'moment' | 'share' | 'question' | 'friend';
  at: string;
  /** Length of the moment. Set only for moments, like `form`. */
  seconds?: number;
  form?: 'note' | 'import' | 'recording';
  /** Set for shares. */
  channel?: string;
}

export const dayOf = ({ at }: CountedAction) => dayNumber(new Date(at));

/** Stores the actions of all users. */
export class Actions {
  readonly #actions;

  constructor(private readonly store: Store) {
    this.#actions = store.state.table<CountedAction>('growth_action');
  }

  of(uid: number, kind?: CountedAction['kind']) {
    return this.#actions.all().filter((each) => each.uid === uid && (!kind || each.kind === kind));
  }

  /** Stores an action, unless the user has already done the same. Returns whether the action is new. */
  note(uid: number, kind: CountedAction['kind'], id: string, fields: Partial<CountedAction> = {}) {
    const key = `${uid} ${kind} ${id}`;
    if (this.#actions.get(key)) return false;
    this.#actions.put(key, { uid, kind, at: growthNow(this.store).toISOString(), ...fields });
    return true;
  }
}

/**
 * Returns what the growth programme needs to know about a moment: its length, and whether it was recorded, imported or
 * written.
 */
export function aboutMoment(
  { collections }: Store,
  uid: number,
  id: bigint,
): Partial<CountedAction> {
  const { moment, sources } = collections.moments.get(uid, id);
  const seconds = moment!.durationSec;
  if (collections.recordings.of(uid).some(({ momentId }) => momentId === id))
    return { seconds, form: 'recording' };
  const isHeard = recordingsAmong(collections, uid, sources).some(isPlayable);
  return { seconds, form: isHeard ? 'import' : 'note' };
}
