import { isPlayable, recordingsAmong } from '../upload/recording.ts';
import type { Store } from '../store.ts';
import { dayNumber, growthNow } from './days.ts';

/** Something that a user did and that counts in the growth programme, once. */
export interface CountedAction {
  uid: number;
  kind: 'check-in' | 'moment' | 'share' | 'question' | 'friend';
  at: string;
  /** Of a moment. */
  seconds?: number;
  form?: 'note' | 'import' | 'recording';
  /** Of a share. */
  channel?: string;
}

export const dayOf = ({ at }: CountedAction) => dayNumber(new Date(at));

/** What the users did. */
export class Actions {
  readonly #actions;

  constructor(private readonly store: Store) {
    this.#actions = store.state.table<CountedAction>('growth_action');
  }

  of(uid: number, kind?: CountedAction['kind']) {
    return this.#actions.all().filter((each) => each.uid === uid && (!kind || each.kind === kind));
  }

  /** Tells whether it is new: nothing counts twice. */
  note(uid: number, kind: CountedAction['kind'], id: string, about: Partial<CountedAction> = {}) {
    const key = `${uid} ${kind} ${id}`;
    if (this.#actions.get(key)) return false;
    this.#actions.put(key, { uid, kind, at: growthNow(this.store).toISOString(), ...about });
    return true;
  }
}

/** What counts of a moment: how long it is, and how it came here. */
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
