import { isPlayable, recordingsAmong } from '../upload/recording.ts';
import type { Store } from '../store.ts';
import { dayNumber, growthNow } from './days.ts';

/** Something that a user did and that counts in the growth programme, once. */
export interface Action {
  uid: number;
  kind: 'check-in' | 'moment' | 'share' | 'question' | 'friend';
  at: string;
  /** Of a moment. */
  seconds?: number;
  form?: 'note' | 'import' | 'recording';
  /** Of a share. */
  channel?: string;
}

export const dayOf = ({ at }: Action) => dayNumber(new Date(at));

/** What the users did. */
export class Actions {
  readonly #actions;

  constructor(private readonly store: Store) {
    this.#actions = store.state.table<Action>('growth_action');
  }

  of(uid: number, kind?: Action['kind']) {
    return this.#actions.all().filter((each) => each.uid === uid && (!kind || each.kind === kind));
  }

  /** Tells whether it is new: nothing counts twice. */
  note(uid: number, kind: Action['kind'], id: string, about: Partial<Action> = {}) {
    const key = `${uid} ${kind} ${id}`;
    if (this.#actions.get(key)) return false;
    this.#actions.put(key, { uid, kind, at: growthNow(this.store).toISOString(), ...about });
    return true;
  }
}

/** What counts of a moment: how long it is, and how it came here. */
export function aboutMoment({ shelves }: Store, uid: number, id: bigint): Partial<Action> {
  const { moment, sources } = shelves.moments.get(uid, id);
  const seconds = moment!.durationSec;
  if (shelves.recordings.of(uid).some(({ momentId }) => momentId === id))
    return { seconds, form: 'recording' };
  const isHeard = recordingsAmong(shelves, uid, sources).some(isPlayable);
  return { seconds, form: isHeard ? 'import' : 'note' };
}
