import { yieldRegularly } from '../../core/patience.ts';
import { answerPersona } from '../../profile/persona.ts';
import type { Store } from '../../store.ts';
import { interview } from '../conversations/interview.ts';
import { tides } from '../conversations/tides.ts';
import { workshop } from '../conversations/workshop.ts';
import { addConversation } from '../library.ts';
import { addDay, linesByPerson } from './conversations.ts';
import { addPeople } from './people.ts';
import { addGoals, addTodos } from './plans.ts';
import { Random } from './random.ts';

const days = 365;

/** Adds the conversations that have sound, unless they already exist. */
async function addRecordings(store: Store, uid: number): Promise<void> {
  const titles = store.collections.moments.of(uid).map(({ moment }) => moment!.title);
  for (const [conversation, daysAgo] of [
    [tides, 365],
    [workshop, 30],
    [interview, 4],
  ] as const) {
    if (titles.includes(conversation.title)) continue;
    const speakers = { ...conversation.speakers, sam: 'Maud' };
    await addConversation(store, uid, { ...conversation, daysAgo, speakers });
  }
}

interface SampleYear {
  uid: number;
  /** Set while the year is incomplete: the number of missing days, and the seed for the next random numbers. */
  left?: { days: number; seed: number };
}

/**
 * Adds a year of conversations for Maud, the sample user. Does nothing once the year is complete. Called when she signs
 * in with her password, and not at the start of the service, because it takes a while.
 */
export async function addSampleYearOnce(store: Store, uid: number): Promise<void> {
  const { state } = store;
  const years = state.table<SampleYear>('sample_years');
  const { left } = years.get(uid) ?? { left: { days, seed: 7 } };
  if (!left) return;
  const random = new Random(left.seed);
  const nextTurn = yieldRegularly();
  await addRecordings(store, uid);
  for (let daysAgo = left.days; daysAgo > 0; daysAgo -= 1) {
    state.transact(() => {
      if (daysAgo === days) {
        addGoals(store, uid, days, random);
        addTodos(store, uid, days, random);
      }
      addDay(store, uid, daysAgo, random);
      // If the service stops here, the year continues with the next day after the next sign-in.
      years.put(uid, { uid, left: { days: daysAgo - 1, seed: random.seed } });
    });
    await nextTurn();
  }
  const lines = await linesByPerson(store, uid);
  state.transact(() => {
    addPeople(store, uid, lines, random);
    answerPersona(state, uid, { values: [6, 1, 6, 6, 6] });
    answerPersona(state, uid, { goals: { presets: ['creation', 'health'], custom: '' } });
    years.put(uid, { uid });
  });
}
